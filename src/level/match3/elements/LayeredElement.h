#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// An element that loses a layer with each hit and disappears with the last one.
class LayeredElement : public MatchThreeElement {
 public:
  KIND(LayeredElement, MatchThreeElement)
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    return IsReachedBy(boardEvent, true);
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
};
