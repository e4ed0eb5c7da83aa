#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Gives something with every hit. That never lies on the board: it counts as cleared at the farm's place.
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

  /// May be null: then nothing is farmed.
  virtual CellElementPtr MakeElementToFarm(IElementCreator& creator) const = 0;
  virtual int GetNumberOfElementsToFarmOnEvent() const = 0;
};

/// What a farm gives.
class FarmItem : public MatchThreeElement {
 public:
  CELL_ELEMENT(FarmItem, MatchThreeElement)
  FarmItem();
  void LoadAllData() override {}
};
