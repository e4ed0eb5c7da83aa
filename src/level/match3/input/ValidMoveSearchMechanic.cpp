/*
 * Fills and writes out the packages that report shuffles and hints; a shuffle has one package for
 * its start and one with the new positions for its end.
 */
#include "level/match3/input/ValidMoveSearchMechanic.h"

void ElementShufflePackage::Describe(Fields& fields) {
  fields("ShouldMoveToThisPositionElementId", ShouldMoveToThisPositionElementId);
  fields("PositionTheElementIsMovedTo", PositionTheElementIsMovedTo);
}

BoardShuffleUpdatePackage::BoardShuffleUpdatePackage(const Positions& positions, bool startOfShuffle)
    : IsShuffling(startOfShuffle) {
  // Leaves the positions unset rather than empty, so the end of a shuffle without movable pieces
  // still differs from a start.
  if (startOfShuffle) return;
  auto& moved = NewPositionsAfterTheShuffle.emplace();
  for (const auto& [element, position] : positions) moved.push_back({element->UniqueId, position});
}

void BoardShuffleUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("IsShuffling", IsShuffling);
  fields("NewPositionsAfterTheShuffle", NewPositionsAfterTheShuffle);
}

void HintUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("HintCells", HintCells);
}
