/*
 * Builds small match-three boards from rows of text and turns a board back into text, so that a
 * test can write both its input and its expected result as strings. The factory supplies the
 * element kinds and the stack of layers, and MakeTextBoardProfile translates the characters into a
 * board profile. TextBoard joins the two: it creates the layout at the size of the text, loads the
 * profile, and then builds the board. Text has its top row first while cell positions count rows
 * from the bottom, so reading and writing both flip the row order.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/board/MatchThreeBoardFactory.h"
#include "level/match3/board/MatchThreeSquareLayout.h"
#include "level/match3/elements/ClearWrapper.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/LayeredObstacles.h"
#include "level/match3/elements/Tile.h"

/// Factory for the pieces and layers of test boards. Colours are capital letters.
class TextBoardFactory : public MatchThreeBoardFactory {
 public:
  // A tile's colour is its match identifier. Rows() prints only the first character of it, so
  // colours that share a first letter look the same in the output.
  explicit TextBoardFactory(const std::vector<std::string>& colours = {"R", "G", "B", "Y", "P", "O"}) {
    auto elements = std::make_shared<MatchThreeCellElementFactory>();
    elements->AddWithConfig<Tile>({std::make_shared<MatchableConfiguration>(colours)});
    elements->AddWithConfig<Rock>({std::make_shared<LayeredConfiguration>(3)});
    elements->AddWithConfig<EncaseObstacle>({std::make_shared<LayeredConfiguration>(3)});
    elements->AddWithConfig<UnderlayCollectable>({std::make_shared<LayeredConfiguration>(3)});
    elements->Add<ClearWrapper>();
    // Runs after the element kinds above are registered and before the finished element factory is
    // handed to the base class member.
    elements->Build();
    ElementFactory = elements;
    ElementBoardFactory = std::make_shared<BoardElementFactory>();
  }
  std::shared_ptr<BoardProfile> MakeDefaultBoardProfile(Point, DefaultType) const override {
    return std::make_shared<MatchThreeBoardProfile>();
  }
  std::shared_ptr<BoardLayout> MakeBaseBoardLayout(Point size) const override {
    auto layout = std::make_shared<MatchThreeSquareLayout>(size);
    layout->AddLayer<GridLayer>();
    layout->AddLayer<GeneratorLayer>();
    layout->AddLayer<LayoutEditLayer>();
    layout->AddLayer<UnderlayLayer>();
    layout->AddLayer<MainLayer>();
    layout->AddLayer<OverlayLayer>();
    return layout;
  }
  std::shared_ptr<ElementGenerationRules> MakeDefaultGenerationOptions(BoardLayout&) const override {
    return nullptr;
  }
};

/// The board part of a level from rows of text, the top row first: a letter is a tile of that colour, '.' an
/// empty cell, '#' a rock, '?' a random piece chosen when the level starts, ' ' no cell.
inline std::shared_ptr<MatchThreeBoardProfile> MakeTextBoardProfile(const std::vector<std::string>& rows) {
  auto board = std::make_shared<MatchThreeBoardProfile>();
  // The unsigned counter is tested before it is decremented, so the body sees size - 1 down to 0,
  // and an empty vector gives no pass. Cells are therefore added bottom row first.
  for (size_t line = rows.size(); line-- > 0;) {
    for (size_t column = 0; column < rows[line].size(); ++column) {
      const char sign = rows[line][column];
      // A blank adds no cell profile, so the board has a hole there. A '.' does add a cell, but
      // one without elements.
      if (sign == ' ') continue;
      auto cell = std::make_shared<CellProfile>();
      // With three rows, the last line (index 2) becomes row 3 - 1 - 2 = 0 and the first line
      // becomes row 2.
      cell->Position = {static_cast<int>(rows.size() - 1 - line), static_cast<int>(column)};
      if (sign != '.') {
        auto element = std::make_shared<CellElementProfile>();
        element->ClassId = sign == '#'   ? "element_cell_rock"
                           : sign == '?' ? "element_cell_startup-generator"
                                         : "element_cell_tile";
        if (sign != '#' && sign != '?') element->VariantObjects.Set("match", std::string(1, sign));
        cell->ElementExports.push_back(std::move(element));
      }
      board->Cells.push_back(std::move(cell));
    }
  }
  return board;
}

/// A built board without a session.
struct TextBoard {
  // The width is that of the longest row. A shorter row simply has no cells at its right end:
  // {"RG", "B"} gives a board 2 wide and 2 high without a cell at row 0, column 1.
  explicit TextBoard(const std::vector<std::string>& rows,
                     std::shared_ptr<MatchThreeBoardFactory> factory = std::make_shared<TextBoardFactory>())
      : Factory(std::move(factory)), Height(static_cast<int>(rows.size())) {
    for (const std::string& row : rows) Width = std::max(Width, static_cast<int>(row.size()));
    Board.Create(Factory->MakeBaseBoardLayout(Point(Width, Height)), *Factory);
    Board.Load(MakeTextBoardProfile(rows));
    Board.Build();
  }

  /// Row 0 is the bottom row.
  Cell& At(int row, int column) const {
    // The lookup gives null where the board has no cell and the result is dereferenced at once, so
    // pass only positions that have a cell.
    return *Board.Layout().GetCellForPosition(CellPosition{row, column});
  }
  /// Creates an element of this kind in the cell.
  CellElement& Put(int row, int column, const std::string& elementId, const VariantMap& variants = {}) const {
    CellElementPtr element = Board.Layout().Make(elementId);
    // The variants are loaded and their ids rebuilt before the element enters the cell, so the
    // cell receives it in its final form.
    element->LoadVariants(variants);
    element->RebuildVariantIds();
    At(row, column).AddElement(element);
    return *element;
  }
  /// The board as text: pieces by the first letter of their colour, '#' for rocks, '?' for other elements on
  /// the main layer.
  std::vector<std::string> Rows() const { return Rows(Board.Layout(), Width, Height); }
  // Works on the given relationships alone, so it can also print a board that does not belong to a
  // TextBoard.
  static std::vector<std::string> Rows(const ICellRelationships& board, int width, int height) {
    std::vector<std::string> rows;
    for (int row = height - 1; row >= 0; --row) {
      std::string& text = rows.emplace_back();
      for (int column = 0; column < width; ++column) {
        const Cell* cell = board.GetCellForPosition(CellPosition{row, column});
        const CellElement* element = cell ? cell->GetElementOnLayer<MainLayer>() : nullptr;
        const Tile* tile = As<Tile>(element);
        // The order of the tests matters: a missing cell comes before a missing element, and a
        // tile's tag is read only once the element is known to be a tile. Short rows come back
        // padded, so {"RG", "B"} is printed as {"RG", "B "}.
        text += !cell               ? ' '
                : !element          ? '.'
                : tile              ? tile->GetTag<MatchableTag>()->MatchIdentifier[0]
                : As<Rock>(element) ? '#'
                                    : '?';
      }
    }
    return rows;
  }

  std::shared_ptr<MatchThreeBoardFactory> Factory;
  MatchThreeBoardCommunicator Board;
  int Width = 0;
  int Height;
};
