#pragma once

#include <memory>

#include "framework/values/Point.h"
#include "level/engine/board/BoardElementFactory.h"
#include "level/engine/board/CellElementFactory.h"

class BoardLayout;
class BoardProfile;

/// Creates boards, and holds the prototypes of their elements. Immutable after construction, since sessions
/// on several threads share it.
class BoardFactory {
 public:
  KIND_ROOT(BoardFactory)
  enum class DefaultType { Empty = 0, Grid = 1, Filled = 2 };

  virtual ~BoardFactory() = default;
  virtual std::shared_ptr<BoardProfile> MakeDefaultBoardProfile(Point size, DefaultType type) const = 0;
  virtual std::shared_ptr<BoardLayout> MakeBaseBoardLayout(Point size) const = 0;

  std::shared_ptr<CellElementFactory> ElementFactory;
  std::shared_ptr<BoardElementFactory> ElementBoardFactory;
};
