#pragma once

#include <memory>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/board/SquareLayout.h"
#include "level/match3/board/EdgeRules.h"

/// A board of square cells, in which pieces can fall across gaps.
class MatchThreeSquareLayout : public SquareLayout, public IEdgeRulesLayout {
 public:
  KIND(MatchThreeSquareLayout, SquareLayout)
  using SquareLayout::SquareLayout;

  std::shared_ptr<BoardLayout> Make() const override { return std::make_shared<MatchThreeSquareLayout>(); }
  std::shared_ptr<BoardLayout> Copy() const override;
  std::shared_ptr<BoardProfile> MakeProfile() const override {
    return std::make_shared<MatchThreeBoardProfile>();
  }
  std::shared_ptr<BoardProfile> ExportProfile() const override;
  void LoadGrid(const BoardProfile& profile) override;
  const EdgeRules& GetEdges() const override { return *Edges; }
  using BoardLayout::Make;

  /// Shared with the profile from which the board was built.
  std::shared_ptr<const EdgeRules> Edges = std::make_shared<const EdgeRules>();
};

/// The initial board, with the edge rules needed for its border.
class MatchThreeBoardCreationUpdate : public BoardCreationUpdatePackage {
 public:
  KIND(MatchThreeBoardCreationUpdate, BoardCreationUpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<const EdgeRules> Edges;
};
