#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// An element with extra layers. Each hit that reaches it removes a layer, or the element itself if it has
/// none left.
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
