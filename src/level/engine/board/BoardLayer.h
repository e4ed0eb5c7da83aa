#pragma once

#include <string>
#include <utility>

#include "framework/core/Kind.h"

/// A layer of the board. Layers are identified by class, so add at most one of each class.
class BoardLayer {
 public:
  KIND_ROOT(BoardLayer)
  explicit BoardLayer(std::string displayName = "") : DisplayName(std::move(displayName)) {}
  virtual ~BoardLayer() = default;

  std::string DisplayName;
  /// Index in the layout's list of layers; 0 is the bottom.
  int Order = 0;
};

/// The layer of pieces. Default layer of all elements.
class MainLayer : public BoardLayer {
 public:
  KIND(MainLayer, BoardLayer)
  MainLayer() : BoardLayer("Main") {}
};

class GridLayer : public BoardLayer {
 public:
  KIND(GridLayer, BoardLayer)
  GridLayer() : BoardLayer("Grid") {}
};
