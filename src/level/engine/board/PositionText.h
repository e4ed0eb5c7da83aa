#pragma once

#include <string>

#include <spdlog/fmt/fmt.h>

#include "level/engine/board/CellPosition.h"

/// Short text of a square or hexagonal position: "3,4".
struct PositionText {
  static std::string Format(CellPosition position) { return fmt::format("{},{}", position.A, position.B); }
  /// Returns the origin unless there is exactly one comma. Throws for non-numeric parts.
  static CellPosition Read(const std::string& text);
};
