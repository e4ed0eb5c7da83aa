#pragma once

#include <memory>
#include <string>

#include "framework/core/OrderedMap.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/match3/elements/MatchThreeElement.h"

using MatchThreeElementPtr = std::shared_ptr<MatchThreeElement>;

/// Input for generating an element. Push levels add the direction of gravity.
class GenerationInformation {
 public:
  KIND_ROOT(GenerationInformation)
  virtual ~GenerationInformation() = default;

  bool ShouldOverrideAllGeneratorsWithTheDefault = false;
  BoardCommunicator* Data = nullptr;
};

/// Values to add to the weights of options, by generation key.
class GenerationDeltas {
 public:
  void Clear() { Adjustments.Clear(); }
  bool HasChanges() const { return !Adjustments.empty(); }

  OrderedMap<std::string, float> Adjustments;
};
