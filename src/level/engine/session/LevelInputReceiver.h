#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/InputEvent.h"
#include "level/engine/session/LevelComponentAccessor.h"

/// Turns one kind of input into state of the session, when it is accepted now.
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
  /// The rest of a touch that was under way is ignored until a new one begins.
  bool RequiresInitialBeganStateToBeSeen = true;
};
