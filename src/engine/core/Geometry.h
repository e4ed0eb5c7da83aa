#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>

#include "framework/core/Fields.h"

struct Vec2 {
  float X = 0, Y = 0;

  Vec2 operator+(Vec2 o) const { return {X + o.X, Y + o.Y}; }
  Vec2 operator-(Vec2 o) const { return {X - o.X, Y - o.Y}; }
  Vec2 operator-() const { return {-X, -Y}; }
  Vec2 operator*(float f) const { return {X * f, Y * f}; }
  Vec2 operator*(Vec2 o) const { return {X * o.X, Y * o.Y}; }
  Vec2 operator/(float f) const { return {X / f, Y / f}; }
  Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  bool operator==(const Vec2&) const = default;
  float Length() const { return std::sqrt(X * X + Y * Y); }
};

struct Vec3 {
  float X = 0, Y = 0, Z = 0;

  Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
  constexpr Vec3(Vec2 v, float z = 0) : X(v.X), Y(v.Y), Z(z) {}
  Vec2 XY() const { return {X, Y}; }
  Vec3 operator+(Vec3 o) const { return {X + o.X, Y + o.Y, Z + o.Z}; }
  Vec3 operator-(Vec3 o) const { return {X - o.X, Y - o.Y, Z - o.Z}; }
  Vec3 operator*(float f) const { return {X * f, Y * f, Z * f}; }
  Vec3& operator+=(Vec3 o) { return *this = *this + o; }
  bool operator==(const Vec3&) const = default;
  float Length() const { return std::sqrt(X * X + Y * Y + Z * Z); }
  /// Equality with a tolerance for rounding errors.
  bool IsNear(Vec3 o) const { return (*this - o).Length() < 1e-5f; }
};

/// Red, green, blue and alpha from 0 to 1. In data: "#RRGGBB" or "#RRGGBBAA".
struct Color {
  float R = 1, G = 1, B = 1, A = 1;
  bool operator==(const Color&) const = default;
  Color operator*(Color o) const { return {R * o.R, G * o.G, B * o.B, A * o.A}; }
  Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
  /// Returns nothing for invalid text.
  static std::optional<Color> Parse(std::string_view text);
};

/// X and Y are the lower left corner if the y axis points up.
struct Rect {
  float X = 0, Y = 0, Width = 0, Height = 0;
  bool operator==(const Rect&) const = default;
  float Right() const { return X + Width; }
  float Top() const { return Y + Height; }
  Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }
  Vec2 Size() const { return {Width, Height}; }
  bool Contains(Vec2 p) const { return p.X >= X && p.X < Right() && p.Y >= Y && p.Y < Top(); }
};

/// Affine transformation: x' = A x + C y + X, y' = B x + D y + Y.
struct Affine {
  float A = 1, B = 0, C = 0, D = 1, X = 0, Y = 0;

  static Affine Of(Vec2 position, float degrees, Vec2 scale);
  Vec2 Apply(Vec2 p) const { return {A * p.X + C * p.Y + X, B * p.X + D * p.Y + Y}; }
  /// Applies rotation and scale without the translation.
  Vec2 ApplyDirection(Vec2 p) const { return {A * p.X + C * p.Y, B * p.X + D * p.Y}; }
  /// Applies `o` first, then this.
  Affine operator*(const Affine& o) const;
  /// False if the scale is 0.
  bool IsInvertible() const { return A * D != B * C; }
  /// If this isn't invertible, the result maps all points to the origin.
  Affine Inverse() const;
};

inline float Clamp01(float t) {
  return std::clamp(t, 0.0f, 1.0f);
}
/// Interpolates; t is clamped to 0..1.
template <class T>
T Lerp(const T& from, const T& to, float t) {
  return from + (to - from) * Clamp01(t);
}
inline Color Lerp(const Color& a, const Color& b, float t) {
  return {Lerp(a.R, b.R, t), Lerp(a.G, b.G, t), Lerp(a.B, b.B, t), Lerp(a.A, b.A, t)};
}

/// A described member of type `Vec2`, `Vec3`, `Color` or `Rect`. Gives animators direct access to vectors and
/// colours.
template <class T>
class ValueLink : public FieldLink {
 public:
  explicit ValueLink(T& value) : Value(value) {}
  T& Value;
  void VisitAsData(Fields& fields) override;
};

// Formats: [x, y], [x, y, z], "#RRGGBBAA", [x, y, width, height].
template <class T>
requires(std::same_as<T, Vec2> || std::same_as<T, Vec3> || std::same_as<T, Color> ||
         std::same_as<T, Rect>) void VisitField(Fields& fields, T& value) {
  ValueLink<T> link(value);
  fields.VisitLink(link);
}
