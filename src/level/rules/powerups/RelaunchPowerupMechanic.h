#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/RuleObject.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/rules/scoring/IScoredObject.h"

/// Triggers powerups again that have launches left, such as a double burst.
class RelaunchPowerupMechanic : public LevelMechanic {
 public:
  KIND(RelaunchPowerupMechanic, LevelMechanic)
  RelaunchPowerupMechanic();
  bool Act() override;
};

/// After a won level: triggers the remaining powerups, a few at a time.
class EndGameLaunchAllPowerupsMechanic : public LevelMechanic {
 public:
  KIND(EndGameLaunchAllPowerupsMechanic, LevelMechanic)
  static constexpr size_t MaxConcurrentLaunches = 5;
  EndGameLaunchAllPowerupsMechanic();
  bool Act() override;
};

/// A remaining move that became a powerup.
class TransformedMoves : public RuleObject, public Describable, public IScoredObject {
 public:
  KIND(TransformedMoves, RuleObject)
  void Describe(Fields& fields) override;
  int CalculateScore(const KQScoringRulesProfile& rules) const override;

  std::optional<PositionProfile> CellPosition;
  std::shared_ptr<CellElementProfile> DeletedElement;
  std::shared_ptr<CellElementProfile> PowerupToAdd;
};

class TransformMovesIntoPowerupsUpdatePackage : public UpdatePackage {
 public:
  KIND(TransformMovesIntoPowerupsUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::vector<std::shared_ptr<::TransformedMoves>> TransformedMoves;
};

/// After a won level: turns a piece into a powerup for each remaining move.
class TransformMovesIntoPowerupsMechanic : public LevelMechanic {
 public:
  KIND(TransformMovesIntoPowerupsMechanic, LevelMechanic)
  TransformMovesIntoPowerupsMechanic();
  bool Act() override;

  ElementSet AllowedPowerups;
};
