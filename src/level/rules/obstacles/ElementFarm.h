#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Produces elements with every hit. They are never on the board, but count as cleared at the farm's
/// position.
class ElementFarm : public MatchThreeElement {
 public:
  KIND(ElementFarm, MatchThreeElement)
  ElementFarm() { AppendId("farm"); }
  void LoadAllData() override {}
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    return IsReachedBy(boardEvent, true);
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// May return null to produce nothing.
  virtual CellElementPtr MakeElementToFarm(IElementCreator& creator) const = 0;
  virtual int GetNumberOfElementsToFarmOnEvent() const = 0;
};

/// Product of a farm.
class FarmItem : public MatchThreeElement {
 public:
  CELL_ELEMENT(FarmItem, MatchThreeElement)
  FarmItem();
  void LoadAllData() override {}
};
