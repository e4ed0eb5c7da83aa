#pragma once

#include <memory>
#include <vector>

#include "level/match3/hits/ElementFormation.h"
#include "level/match3/stages/OrderQueueMechanic.h"

class KQBoardCommunicator;
class MatchEvent;

/// The pieces of a match merge, and form a powerup or start an effect.
class MatchFormElementUpdatePackage : public FormElementUpdatePackage {
 public:
  KIND(MatchFormElementUpdatePackage, FormElementUpdatePackage)
  void Describe(Fields& fields) override;

  /// Ids of the merging pieces.
  std::vector<int> FormationElementIds;
};

class MatchElementFormation : public ElementFormation {
 public:
  KIND(MatchElementFormation, ElementFormation)
  /// Moves the ids of the match's pieces from the board's `ElementsUsedInMatchFormations` to this formation.
  MatchElementFormation(const MatchEvent& match, KQBoardCommunicator& board);
  std::shared_ptr<FormElementUpdatePackage> MakeUpdate() const override;

  std::vector<int> FormationElementIds;
};

/// Sends no removal packages for pieces whose removal is shown by a formation.
class KQCrushMechanic : public CrushMechanic {
 public:
  KIND(KQCrushMechanic, CrushMechanic)
  KQCrushMechanic();

 protected:
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Every delivered piece counts, but only one piece of each match is shown flying to the customer.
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
