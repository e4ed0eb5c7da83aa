#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/InputEvent.h"
#include "level/engine/session/LevelComponentAccessor.h"

/// Handles one kind of input while the required sequence is running.
class LevelInputReceiver : public LevelComponentAccessor {
 public:
  KIND(LevelInputReceiver, LevelComponentAccessor)
  virtual bool ProcessInput(const std::shared_ptr<InputEvent>& input) = 0;
  virtual void Clean() { RequiresInitialBeganStateToBeSeen = true; }

  bool IsRequiredSessionActive() const {
    return RequiredSequenceId.empty() || (Accessor && Accessor->IsSequenceActive(RequiredSequenceId));
  }

  std::vector<std::string> AllowedInputTypes;
  std::string RequiredSequenceId;
  /// If set, touch events are ignored until a new touch begins.
  bool RequiresInitialBeganStateToBeSeen = true;
};
