/*
 * Declares the plain coloured piece. The constructor sets only its id and its event setting; the
 * ability tags are added by LoadAllData, so a newly constructed piece can't yet list its variants.
 */
#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// A coloured piece.
class Tile : public MatchThreeElement {
 public:
  CELL_ELEMENT(Tile, MatchThreeElement)
  Tile() {
    AppendId("tile");
    ListensToBoardEvents = false;
  }
  void LoadAllData() override;
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
};
