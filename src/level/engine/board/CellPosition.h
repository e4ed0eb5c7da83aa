#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "framework/core/Fields.h"

/// A place on the board. What A and B mean is the layout's: on the square board the row, counted upwards, and
/// the column, counted to the right. Positions outside the board are valid values.
struct CellPosition {
  int A = 0;
  int B = 0;

  bool operator==(const CellPosition&) const = default;
  CellPosition operator+(const CellPosition& other) const { return {A + other.A, B + other.B}; }
  CellPosition operator-(const CellPosition& other) const { return {A - other.A, B - other.B}; }
  /// "3, 4"
  std::string ToString() const { return std::to_string(A) + ", " + std::to_string(B); }
  /// Reads that form, spaces or not; none without exactly one comma. A part that is no number reads as 0.
  static std::optional<CellPosition> FromString(const std::string& text);

  void Describe(Fields& fields) {
    fields("A", A);
    fields("B", B);
  }
};

/// A position as files and packages carry it.
using PositionProfile = CellPosition;

template <>
struct std::hash<CellPosition> {
  size_t operator()(const CellPosition& position) const noexcept {
    return static_cast<size_t>(static_cast<uint32_t>(position.A)) * 0x9e3779b1u +
           static_cast<uint32_t>(position.B);
  }
};
