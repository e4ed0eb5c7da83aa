#pragma once

#include <memory>
#include <vector>

#include "level/match3/board/MatchThreeBoardFactory.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/rules/boosters/KQBoosterFactory.h"
#include "level/rules/session/KQSessionSetup.h"

/// Not part of the board proper: what waits beside it.
class OffBoardLayer : public BoardLayer {
 public:
  KIND(OffBoardLayer, BoardLayer)
  OffBoardLayer() : BoardLayer("Ignore") {}
};

/// Warnings of what is about to happen to a cell.
class DynamicHintsLayer : public BoardLayer {
 public:
  KIND(DynamicHintsLayer, BoardLayer)
  DynamicHintsLayer() : BoardLayer("Dynamic Hints") {}
};

/// What covers the board without being part of it.
class AboveBoardLayer : public BoardLayer {
 public:
  KIND(AboveBoardLayer, BoardLayer)
  AboveBoardLayer() : BoardLayer("Ignore") {}
};

/// Everything that the levels of one session setup build their boards from: the elements that exist there,
/// the boosters and the layout. Without a setup it knows the elements of every mode but no generator
/// controller.
class KQBoardFactory : public MatchThreeBoardFactory {
 public:
  KIND(KQBoardFactory, MatchThreeBoardFactory)
  explicit KQBoardFactory(std::shared_ptr<const KQSessionSetup> setup = nullptr);

  /// Nine columns, eight rows.
  static Point GetDefaultSize() { return {9, 8}; }
  /// How many steps of drawing order a row of the board takes; the board has one layer more.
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
  /// At every place where pieces come in from outside of the grid.
  void AddGeneratorsToDefaultBoard(BoardLayout& layout, const Grid& grid) const;
};
