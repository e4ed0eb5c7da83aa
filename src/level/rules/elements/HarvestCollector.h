#pragma once

#include "level/engine/session/UpdatePackage.h"
#include "level/match3/elements/MatchThreeElement.h"

class StageCommunicator;

/// Marks the target cells of harvest collectors.
class HarvestZone : public MatchThreeElement {
 public:
  CELL_ELEMENT(HarvestZone, MatchThreeElement)
  HarvestZone();
  void LoadAllData() override {}
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  /// Reports the borders of the zone.
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// Directions without an adjacent zone cell.
  std::vector<int> Borders;
};

/// The player moves it to a harvest zone, where it is collected when the pieces have come to rest. Leaves the
/// board if the first customer doesn't need it.
class HarvestCollector : public MatchThreeElement {
 public:
  CELL_ELEMENT(HarvestCollector, MatchThreeElement)
  HarvestCollector() { AppendId("harvest-collector"); }
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  /// Rejects moves out of a zone.
  bool WillMoveToSameCellAsElements(const ICellRelationships& relations, const Cell& cell,
                                    const std::vector<CellElement*>& elements) const override;
  /// Only checks the first customer at the counter: the harvest customer arrives first and stays there until
  /// served.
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
