#pragma once

#include <memory>
#include <vector>

#include "level/match3/hits/ElementFormation.h"
#include "level/match3/stages/OrderQueueMechanic.h"

class KQBoardCommunicator;
class MatchEvent;

/// The pieces of a match form a powerup.
class MatchFormElementUpdatePackage : public FormElementUpdatePackage {
 public:
  KIND(MatchFormElementUpdatePackage, FormElementUpdatePackage)
  void Describe(Fields& fields) override;

  /// Ids of the pieces that move together.
  std::vector<int> FormationElementIds;
};

class MatchElementFormation : public ElementFormation {
 public:
  KIND(MatchElementFormation, ElementFormation)
  /// Takes the recorded pieces of the match from the board.
  MatchElementFormation(const MatchEvent& match, KQBoardCommunicator& board);
  std::shared_ptr<FormElementUpdatePackage> MakeUpdate() const override;

  std::vector<int> FormationElementIds;
};

/// Skips the removal of pieces that a formation shows.
class KQCrushMechanic : public CrushMechanic {
 public:
  KIND(KQCrushMechanic, CrushMechanic)
  KQCrushMechanic();

 protected:
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Delivers only one piece per match.
class KQOrderDeliveryMechanic : public OrderDeliveryMechanic {
 public:
  KIND(KQOrderDeliveryMechanic, OrderDeliveryMechanic)
  KQOrderDeliveryMechanic();

 protected:
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Creates the powerup or effect for the shape of each match.
class CreatePowerupAttemptMechanic : public LevelMechanic {
 public:
  KIND(CreatePowerupAttemptMechanic, LevelMechanic)
  CreatePowerupAttemptMechanic();
  bool Act() override;
  void Clean() override { PreviouslyEvaluatedMatchEvents.clear(); }

  std::vector<std::shared_ptr<MatchEvent>> PreviouslyEvaluatedMatchEvents;

 private:
  std::shared_ptr<MatchEvent> GetNextMatch() const;
};
