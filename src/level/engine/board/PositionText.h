#pragma once

#include <string>

#include <spdlog/fmt/fmt.h>

#include "level/engine/board/CellPosition.h"

/// The short form of a square or a hexagon: "3,4".
struct PositionText {
  static std::string Format(CellPosition position) { return fmt::format("{},{}", position.A, position.B); }
  /// The origin without exactly one comma. Throws when a part is no number.
  static CellPosition Read(const std::string& text);
};
