/*
 * Gives a coloured piece its match, cascade, touch and clear abilities as tags, and clears it when
 * an event reaches it. LoadAllData must run before BuildAllPossibleVariants, which uses the
 * MatchableTag without a null check.
 */
#include "level/match3/elements/Tile.h"

void Tile::LoadAllData() {
  AddAbilityTag<MatchableTag>();
  AddAbilityTag<CascadableTag>();
  AddAbilityTag<TouchableTag>();
  AddAbilityTag<ClearableTag>();
}

std::vector<CellElementPtr> Tile::BuildAllPossibleVariants() const {
  return GetTag<MatchableTag>()->BuildAllPossibleVariants();
}

bool Tile::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor&,
                                   LevelSequence*) {
  return IsReachedBy(boardEvent, false);
}

void Tile::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                LevelCommunicationAccessor& comm, LevelSequence* seq) {
  Clear(comm, seq, boardEvent);
}
