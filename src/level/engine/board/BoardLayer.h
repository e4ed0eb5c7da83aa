#pragma once

#include <string>
#include <utility>

#include "framework/core/Kind.h"

/// One level of the stack that every cell has. A layer is known by its class, so each class occurs once a
/// board.
class BoardLayer {
 public:
  KIND_ROOT(BoardLayer)
  explicit BoardLayer(std::string displayName = "") : DisplayName(std::move(displayName)) {}
  virtual ~BoardLayer() = default;

  std::string DisplayName;
  /// The index in the layout's list of layers; 0 is the bottom.
  int Order = 0;
};

/// Where pieces lie; the layer of every element that chooses no other.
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
