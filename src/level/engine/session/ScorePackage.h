#pragma once

#include <optional>

#include "level/engine/board/CellPosition.h"
#include "level/engine/session/UpdatePackage.h"

/// A change of the score.
class ScorePackage : public UpdatePackage {
 public:
  KIND(ScorePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Score after the change.
  int Overall = 0;
  int Points = 0;
  std::optional<PositionProfile> PositionWhenScored;
};

/// Stars earned by the score. Follows a `ScorePackage`.
class StarPackage : public UpdatePackage {
 public:
  KIND(StarPackage, UpdatePackage)
  void Describe(Fields& fields) override;

  float PercentageWithinStarRange = 0;
  int Stars = 0;
};
