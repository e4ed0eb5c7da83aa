#pragma once

#include <unordered_set>
#include <vector>

#include "framework/values/Point.h"
#include "level/engine/board/CellPosition.h"

/// Positions available to a board, with or without a cell.
class Grid {
 public:
  Grid(int width, int height) : Width(width), Height(height) {}
  virtual ~Grid() = default;
  virtual Point GetSize() const = 0;

  int Radius() const { return static_cast<int>(Width * 0.5f); }
  void AddPositionToMap(CellPosition position) {
    Map.push_back(position);
    _known.insert(position);
  }
  bool HasPosition(CellPosition position) const { return _known.contains(position); }

  std::vector<CellPosition> Map;
  int Width;
  int Height;

 private:
  std::unordered_set<CellPosition> _known;
};

/// Converts board positions to layout coordinates, which the view converts to world coordinates.
class ICellPositioning {
 public:
  virtual ~ICellPositioning() = default;
  virtual Point PositionToPixel(CellPosition position) const = 0;
  virtual std::vector<Point> PolygonCorners(CellPosition position) const = 0;
};
