#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "framework/core/Fields.h"

/// A position on the board. The layout defines A and B; on square boards they are the row, from bottom to
/// top, and the column, from left to right. Positions outside the board are valid values.
struct CellPosition {
  int A = 0;
  int B = 0;

  bool operator==(const CellPosition&) const = default;
  CellPosition operator+(const CellPosition& other) const { return {A + other.A, B + other.B}; }
  CellPosition operator-(const CellPosition& other) const { return {A - other.A, B - other.B}; }
  /// "3, 4"
  std::string ToString() const { return std::to_string(A) + ", " + std::to_string(B); }
  /// Parses "3, 4", with or without spaces. Returns nothing unless there is exactly one comma. Non-numeric
  /// parts become 0.
  static std::optional<CellPosition> FromString(const std::string& text);

  void Describe(Fields& fields) {
    fields("A", A);
    fields("B", B);
  }
};

/// A position in files and packages.
using PositionProfile = CellPosition;

template <>
struct std::hash<CellPosition> {
  size_t operator()(const CellPosition& position) const noexcept {
    return static_cast<size_t>(static_cast<uint32_t>(position.A)) * 0x9e3779b1u +
           static_cast<uint32_t>(position.B);
  }
};
