#pragma once

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

/// Praise for a turn with several matches.
class BigMatchFeedbackPackage : public UpdatePackage {
 public:
  KIND(BigMatchFeedbackPackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// The number of matches.
  int Level = 0;
  bool ShouldSuppressAnimation = false;
};

/// Reports how many matches there were in a row and counts anew. Never keeps a loop running.
class BigMatchFeedbackMechanic : public LevelMechanic {
 public:
  KIND(BigMatchFeedbackMechanic, LevelMechanic)
  BigMatchFeedbackMechanic();
  bool Act() override;
};
