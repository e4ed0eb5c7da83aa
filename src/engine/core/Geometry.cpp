/*
 * Implements the 2D transformations and the data formats of vectors, rectangles and colours. The
 * `VisitAsData` functions serve both directions: they write the current value or read a new one,
 * depending on the state of `Fields`. Incomplete or invalid data leaves the affected members as
 * they were.
 */
#include "engine/core/Geometry.h"

#include <array>
#include <charconv>

#include "framework/core/Log.h"

namespace {
const Logger logger("Engine");

/// Reads or writes numbers as a list. Missing ones keep their value.
template <size_t N>
void VisitNumbers(Fields& fields, std::array<float*, N> members) {
  std::vector<float> list;
  if (!fields.IsReading()) {
    for (float* member : members) list.push_back(*member);
  }
  fields.Visit(list);
  // Reading [5] into a `Vec2` changes only X; surplus numbers are ignored.
  for (size_t i = 0; i < std::min(N, list.size()); ++i) *members[i] = list[i];
}

}  // namespace

// Scales first, then rotates, then moves. With 90 degrees and scale (2, 1), the point (1, 0) lands
// at about (0, 2) from the position.
Affine Affine::Of(Vec2 position, float degrees, Vec2 scale) {
  if (degrees == 0) return {scale.X, 0, 0, scale.Y, position.X, position.Y};
  const float angle = degrees * 0.017453292519943295f;
  const float s = std::sin(angle), c = std::cos(angle);
  return {c * scale.X, s * scale.X, -s * scale.Y, c * scale.Y, position.X, position.Y};
}

Affine Affine::operator*(const Affine& o) const {
  return {A * o.A + C * o.B, B * o.A + D * o.B,     A * o.C + C * o.D,
          B * o.C + D * o.D, A * o.X + C * o.Y + X, B * o.X + D * o.Y + Y};
}

Affine Affine::Inverse() const {
  const float det = A * D - B * C;
  if (det == 0) return {0, 0, 0, 0, 0, 0};
  const float a = D / det, b = -B / det, c = -C / det, d = A / det;
  // Undoes the translation in the inverted axes. Scale 2 with X = 10 gives scale 0.5 with X = -5,
  // so 30 maps back to 10.
  return {a, b, c, d, -(a * X + c * Y), -(b * X + d * Y)};
}

std::optional<Color> Color::Parse(std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
  std::array<uint8_t, 4> bytes{0, 0, 0, 255};
  // Size 7 gives three bytes and size 9 gives four; without the fourth, alpha stays 255.
  for (size_t i = 0; i < text.size() / 2; ++i) {
    const char* at = text.data() + 1 + 2 * i;
    // Both digits must be consumed, so "1G" is refused.
    if (std::from_chars(at, at + 2, bytes[i], 16).ptr != at + 2) return std::nullopt;
  }
  const auto part = [&](size_t i) { return static_cast<float>(bytes[i]) / 255; };
  return Color{part(0), part(1), part(2), part(3)};
}

template <>
void ValueLink<Vec2>::VisitAsData(Fields& fields) {
  VisitNumbers<2>(fields, {&Value.X, &Value.Y});
}
template <>
void ValueLink<Vec3>::VisitAsData(Fields& fields) {
  VisitNumbers<3>(fields, {&Value.X, &Value.Y, &Value.Z});
}
template <>
void ValueLink<Rect>::VisitAsData(Fields& fields) {
  VisitNumbers<4>(fields, {&Value.X, &Value.Y, &Value.Width, &Value.Height});
}
template <>
void ValueLink<Color>::VisitAsData(Fields& fields) {
  std::string text;
  if (!fields.IsReading()) {
    // Parts outside 0 to 1 are cut off, and the rest is rounded to a byte: 0.5 is written as 80.
    const auto byte = [](float part) { return std::lround(Clamp01(part) * 255); };
    text =
        fmt::format("#{:02X}{:02X}{:02X}{:02X}", byte(Value.R), byte(Value.G), byte(Value.B), byte(Value.A));
    fields.Visit(text);
    return;
  }
  fields.Visit(text);
  if (text.empty()) return;
  if (const auto color = Color::Parse(text)) {
    Value = *color;
  } else {
    logger.Error("'{}' is no colour; write #RRGGBB or #RRGGBBAA", text);
  }
}
