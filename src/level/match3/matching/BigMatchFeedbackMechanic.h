#pragma once

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// Reports the number of consecutive matches, for which the view may praise the player.
class BigMatchFeedbackPackage : public UpdatePackage {
 public:
  KIND(BigMatchFeedbackPackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Number of matches.
  int Level = 0;
  bool ShouldSuppressAnimation = false;
};

/// Reports the number of consecutive matches and resets it. Always returns false, so it never continues a
/// loop.
class BigMatchFeedbackMechanic : public LevelMechanic {
 public:
  KIND(BigMatchFeedbackMechanic, LevelMechanic)
  BigMatchFeedbackMechanic();
  bool Act() override;
};
