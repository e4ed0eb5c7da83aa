#pragma once

#include <memory>
#include <vector>

#include "level/match3/hits/ElementFormation.h"
#include "level/match3/stages/OrderQueueMechanic.h"

class KQBoardCommunicator;
class MatchEvent;

/// A powerup forms out of the pieces of a match.
class MatchFormElementUpdatePackage : public FormElementUpdatePackage {
 public:
  KIND(MatchFormElementUpdatePackage, FormElementUpdatePackage)
  void Describe(Fields& fields) override;

  /// The pieces that fly together.
  std::vector<int> FormationElementIds;
};

class MatchElementFormation : public ElementFormation {
 public:
  KIND(MatchElementFormation, ElementFormation)
  /// Takes the match's pieces over from the board's notes.
  MatchElementFormation(const MatchEvent& match, KQBoardCommunicator& board);
  std::shared_ptr<FormElementUpdatePackage> MakeUpdate() const override;

  std::vector<int> FormationElementIds;
};

/// Leaves out the pieces whose removal a formation shows.
class KQCrushMechanic : public CrushMechanic {
 public:
  KIND(KQCrushMechanic, CrushMechanic)
  KQCrushMechanic();

 protected:
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Delivers one piece for a whole match.
class KQOrderDeliveryMechanic : public OrderDeliveryMechanic {
 public:
  KIND(KQOrderDeliveryMechanic, OrderDeliveryMechanic)
  KQOrderDeliveryMechanic();

 protected:
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Gives each match of the turn the powerup or effect that its shape earns.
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
