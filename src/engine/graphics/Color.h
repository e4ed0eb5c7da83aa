#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A colour with straight (not premultiplied) alpha, each part 0 to 1.
struct Color {
  float R = 1, G = 1, B = 1, A = 1;

  bool operator==(const Color&) const = default;
  Color operator*(const Color& other) const { return {R * other.R, G * other.G, B * other.B, A * other.A}; }
  Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
  static Color Mix(const Color& from, const Color& to, float share) {
    return {from.R + (to.R - from.R) * share, from.G + (to.G - from.G) * share,
            from.B + (to.B - from.B) * share, from.A + (to.A - from.A) * share};
  }
  /// "#RGB", "#RRGGBB" or "#RRGGBBAA" (the sign may be left out), or one of a few names such as "white".
  static std::optional<Color> Parse(std::string_view text);
  /// "#RRGGBB", with the alpha behind it when it isn't opaque.
  std::string ToText() const;
};
