#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Gives something with every hit. That never lies on the board: it counts as cleared at the farm's place.
class ElementFarm : public MatchThreeElement {
 public:
  CELL_ELEMENT(ElementFarm, MatchThreeElement)
  ElementFarm() { AppendId("farm"); }
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    return IsReachedBy(boardEvent, true);
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// None for a farm that was given nothing to make.
  CellElementPtr MakeElementToFarm(IElementCreator& creator) const;
};

/// What a farm gives.
class FarmItem : public MatchThreeElement {
 public:
  CELL_ELEMENT(FarmItem, MatchThreeElement)
  FarmItem();
  void LoadAllData() override {}
};
