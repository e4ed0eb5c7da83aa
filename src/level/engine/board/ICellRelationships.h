/*
 * Separates the rules from the shape of the board, so that the same rule can run on square or
 * hexagonal cells. The queries build on each other: the direction lists supply codes, a code leads
 * from a cell or position to its neighbours, and the answer is a cell or a plain position. A code
 * has meaning only for the layout that supplied it, so take codes from these lists instead of
 * writing numbers. Cells come back as raw pointers, which give the caller no ownership.
 */
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/values/Point.h"
#include "level/engine/board/CellPosition.h"
#include "level/engine/board/ParallelDirectionSet.h"

class BoardLayer;
class Cell;

/// Interface of the board for the rules: cells, neighbours, and the directions in which pieces match, fall
/// and slide. Directions are codes of the layout. Functions for a single cell return null if it is missing;
/// lists omit it, unless includeNull is set.
class ICellRelationships {
 public:
  virtual ~ICellRelationships() = default;

  /// In the order of the level file.
  virtual const std::vector<Cell*>& GetAllCells() const = 0;
  // Layers are shared pointers, so a kept copy keeps its layer alive. A kept cell pointer doesn't
  // do that for its cell.
  virtual const std::vector<std::shared_ptr<BoardLayer>>& GetAllLayers() const = 0;
  // On the square board a is the row and b the column, so (2, 5) is row 2, column 5.
  virtual CellPosition MakePosition(int a, int b) const = 0;
  virtual Point GetPointOfPosition(CellPosition position) const = 0;
  virtual OrderedMap<CellPosition, Point> GetPointMapOfCells() const = 0;
  virtual int GetDistanceBetweenPositions(std::optional<CellPosition> a,
                                          std::optional<CellPosition> b) const = 0;
  virtual float GetDistanceBetweenCells(const Cell& startingCell, const Cell& endingCell) const = 0;
  virtual Point GetSizeOfBoard() const = 0;
  virtual Point GetConstraintsOfBoard() const = 0;
  // On the square board the offset is a step to one of the eight surrounding cells. It is turned
  // into a direction code before the lookup: (1, 0) becomes `Top`, code 7.
  virtual Cell* GetCellInDirection(const Cell& cell, CellPosition offset) const = 0;
  virtual Cell* GetCellForPosition(std::optional<CellPosition> position) const = 0;
  virtual Cell* GetNeighborFromDirection(const Cell& cell, int direction) const = 0;
  // Missing neighbours are left out, so an index into this list isn't a direction code.
  virtual std::vector<Cell*> GetAllNeighbors(const Cell& cell) const = 0;
  virtual Cell* GetRandomNeighborFromDirectionSet(const Cell& cell,
                                                  const std::vector<int>& directions) const = 0;
  virtual std::vector<Cell*> GetAllNeighborsFromDirectionSet(const Cell& cell,
                                                             const std::vector<int>& directions) const = 0;
  virtual std::vector<Cell*> GetAllNeighborsRandomizedFromDirectionSet(
      const Cell& cell, const std::vector<int>& directions) const = 0;
  // The result is a plain position, which can't signal that no cell is there. Look it up with
  // `GetCellForPosition` and check for null before using the cell.
  virtual CellPosition GetNeighboringPositionFromDirection(CellPosition position, int direction) const = 0;
  virtual CellPosition GetNeighboringPositionFromDirectionWithDepth(CellPosition position, int direction,
                                                                    int depth) const = 0;
  virtual std::vector<CellPosition> GetAllNeighboringPositionsFromDirectionSet(
      CellPosition position, const std::vector<int>& directions) const = 0;
  virtual bool AreCellsNeighborsInMatchDirections(const Cell& one, const Cell& two) const = 0;
  virtual int GetDirectionOfNeighbor(const Cell& lookPoint, const Cell& neighbor) const = 0;
  virtual int GetDirectionBetweenTwoNonAdjacentCells(const Cell& lookPoint, const Cell& next) const = 0;
  /// Nearest cells first, without the cell itself. If includeNull is set, missing cells are listed as null.
  virtual std::vector<Cell*> GetAllHitCellsInDirection(const Cell& cell, int direction,
                                                       bool includeNull) const = 0;
  virtual std::vector<Cell*> GetAllHitCellsInDirectionWithDepth(const Cell& cell, int direction, int depth,
                                                                bool includeNull) const = 0;
  virtual const std::vector<int>& GetAllDirections() const = 0;
  virtual const std::vector<int>& GetAllMatchDirections() const = 0;
  virtual const std::vector<int>& GetNonParallelMatchDirections() const = 0;
  virtual const std::vector<int>& GetSearchDirections() const = 0;
  virtual const std::vector<ParallelDirectionSet>& GetParallelSectionedMatchDirections() const = 0;
  virtual const std::vector<int>& GetTopDirections() const = 0;
  virtual const std::vector<int>& GetDropDirections() const = 0;
  virtual const std::vector<int>& GetSlideDirections() const = 0;
  virtual std::vector<int> GetNeighboringDirections(int direction) const = 0;
  virtual int GetOpposingDirection(int direction) const = 0;
};
