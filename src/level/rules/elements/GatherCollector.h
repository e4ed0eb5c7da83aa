#pragma once

#include "level/engine/session/UpdatePackage.h"
#include "level/match3/elements/MatchThreeElement.h"

/// Falls like a piece but doesn't match. Hits don't affect it; collectors remove it.
class GatherTarget : public MatchThreeElement {
 public:
  CELL_ELEMENT(GatherTarget, MatchThreeElement)
  GatherTarget() { AppendId("gather-target"); }
  void LoadAllData() override;
  void CollectTarget(LevelCommunicationAccessor& comm, LevelSequence* seq,
                     const std::shared_ptr<BoardEvent>& collection) {
    Clear(comm, seq, collection);
  }
};

/// Moved by the player. Collects targets from the surrounding cells whenever the pieces have come to rest.
class GatherCollector : public MatchThreeElement {
 public:
  CELL_ELEMENT(GatherCollector, MatchThreeElement)
  GatherCollector() { AppendId("gather-collector"); }
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
};

class GathererHasCollectedTargetUpdate : public UpdatePackage {
 public:
  KIND(GathererHasCollectedTargetUpdate, UpdatePackage)
  explicit GathererHasCollectedTargetUpdate(int gathererId = 0) : GathererId(gathererId) {}
  void Describe(Fields& fields) override;

  int GathererId;
};
