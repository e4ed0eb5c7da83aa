/*
 * Carries the edge rules through each way in which a board is copied, exported, loaded or
 * described.
 */
#include "level/match3/board/MatchThreeSquareLayout.h"

std::shared_ptr<BoardLayout> MatchThreeSquareLayout::Copy() const {
  std::shared_ptr<BoardLayout> copy = SquareLayout::Copy();
  static_cast<MatchThreeSquareLayout&>(*copy).Edges = Edges;
  return copy;
}

std::shared_ptr<BoardProfile> MatchThreeSquareLayout::ExportProfile() const {
  std::shared_ptr<BoardProfile> profile = SquareLayout::ExportProfile();
  static_cast<MatchThreeBoardProfile&>(*profile).Edges = Edges;
  return profile;
}

void MatchThreeSquareLayout::LoadGrid(const BoardProfile& profile) {
  SquareLayout::LoadGrid(profile);
  if (const auto* board = As<MatchThreeBoardProfile>(&profile)) {
    // A profile without rules gets an empty set, because `GetEdges` dereferences the pointer. A
    // profile of another type leaves the present rules in place.
    Edges = board->Edges ? board->Edges : std::make_shared<const EdgeRules>();
  }
}

void MatchThreeBoardCreationUpdate::Describe(Fields& fields) {
  BoardCreationUpdatePackage::Describe(fields);
  fields("Edges", Edges);
}
