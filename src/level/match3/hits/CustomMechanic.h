#pragma once

#include <functional>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// Starts the countdown to a hint for the player.
class HintTimerStartPackage : public UpdatePackage {
 public:
  KIND(HintTimerStartPackage, UpdatePackage)
};

class HintTimerBeginMechanic : public LevelMechanic {
 public:
  KIND(HintTimerBeginMechanic, LevelMechanic)
  bool Act() override {
    SendPackage(std::make_shared<HintTimerStartPackage>());
    return true;
  }
};

/// A mechanic that calls a single function.
class CustomMechanic : public LevelMechanic {
 public:
  KIND(CustomMechanic, LevelMechanic)
  bool Act() override { return RequiredAction && RequiredAction(); }

  std::function<bool()> RequiredAction;
};
