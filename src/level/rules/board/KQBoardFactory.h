#pragma once

#include <memory>
#include <vector>

#include "level/match3/board/MatchThreeBoardFactory.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/rules/boosters/KQBoosterFactory.h"
#include "level/rules/session/KQSessionSetup.h"

/// Layer of elements that are never placed on the board, such as a farm's products.
class OffBoardLayer : public BoardLayer {
 public:
  KIND(OffBoardLayer, BoardLayer)
  OffBoardLayer() : BoardLayer("Ignore") {}
};

/// Layer of warnings about future changes of a cell.
class DynamicHintsLayer : public BoardLayer {
 public:
  KIND(DynamicHintsLayer, BoardLayer)
  DynamicHintsLayer() : BoardLayer("Dynamic Hints") {}
};

/// Layer of elements that cover the board without being part of it.
class AboveBoardLayer : public BoardLayer {
 public:
  KIND(AboveBoardLayer, BoardLayer)
  AboveBoardLayer() : BoardLayer("Ignore") {}
};

/// Creates the boards of a session setup: defines the available elements, the boosters and the layout.
/// Without a setup, elements don't depend on the mode, and there are no generator controllers.
class KQBoardFactory : public MatchThreeBoardFactory {
 public:
  KIND(KQBoardFactory, MatchThreeBoardFactory)
  explicit KQBoardFactory(std::shared_ptr<const KQSessionSetup> setup = nullptr);

  /// Nine columns, eight rows.
  static Point GetDefaultSize() { return {9, 8}; }
  /// Step between the drawing orders of two rows. One less than the number of layers.
  static int GetNumberOfLayers() { return 8; }
  static void AddLayers(IBoardCreatorAccess& layout);
  static std::shared_ptr<MatchThreeSquareLayout> MakeBaseBoardLayoutWithoutInstance(
      Point size = GetDefaultSize());
  static std::shared_ptr<BoardProfile> MakeDefaultBoardProfileWithoutInstance(
      std::shared_ptr<const KQSessionSetup> setup);

  std::shared_ptr<BoardLayout> MakeBaseBoardLayout(Point size) const override;
  std::shared_ptr<BoardProfile> MakeDefaultBoardProfile(Point size, DefaultType type) const override;
  std::shared_ptr<ElementGenerationRules> MakeDefaultGenerationOptions(BoardLayout& layout) const override;

  std::shared_ptr<const KQSessionSetup> Setup;
  std::shared_ptr<KQBoosterFactory> Boosters = std::make_shared<KQBoosterFactory>();

 private:
  /// Adds generators wherever pieces enter from outside the grid.
  void AddGeneratorsToDefaultBoard(BoardLayout& layout, const Grid& grid) const;
};
