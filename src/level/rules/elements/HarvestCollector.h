#pragma once

#include "level/engine/session/UpdatePackage.h"
#include "level/match3/elements/MatchThreeElement.h"

class StageCommunicator;

/// Marks the cells to which harvest collectors are to be brought.
class HarvestZone : public MatchThreeElement {
 public:
  CELL_ELEMENT(HarvestZone, MatchThreeElement)
  HarvestZone();
  void LoadAllData() override {}
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  /// Tells where the zone ends.
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// The directions in which the next cell belongs to no zone.
  std::vector<int> Borders;
};

/// The player brings it to a zone; there it is taken once the pieces have come to rest. What nobody needs any
/// more leaves the board.
class HarvestCollector : public MatchThreeElement {
 public:
  CELL_ELEMENT(HarvestCollector, MatchThreeElement)
  HarvestCollector() { AppendId("harvest-collector"); }
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  /// Never out of a zone.
  bool WillMoveToSameCellAsElements(const ICellRelationships& relations, const Cell& cell,
                                    const std::vector<CellElement*>& elements) const override;
  /// The harvest's customer stands first for as long as it waits.
  bool IsStillNeededByCustomers(const StageCommunicator& stage) const;

 private:
  void Exit(LevelSequence& seq, const BoardEvent& boardEvent);
};

class HarvestCollectorExitUpdate : public UpdatePackage {
 public:
  KIND(HarvestCollectorExitUpdate, UpdatePackage)
  explicit HarvestCollectorExitUpdate(int uniqueId = 0) : UniqueId(uniqueId) {}
  void Describe(Fields& fields) override;

  int UniqueId;
};
