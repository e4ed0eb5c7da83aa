#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/graphics/TexturePages.h"
#include "engine/resources/Resource.h"

/// One letter as drawn at some size. Lengths are pixels at that size, from the pen's place on the baseline, y
/// upwards.
struct Glyph {
  TexturePages::Place Picture;
  float Left = 0, Bottom = 0, Width = 0, Height = 0;
  bool IsEmpty() const { return Width <= 0; }
};

/// A typeface with its stand-ins for letters that it lacks. Letters are drawn when first used and kept in the
/// texture pages. Loaded by its name in the settings, "text" or "title".
class Font : public Resource {
 public:
  /// Files in order of preference; those that can't be opened are passed over. None left: nothing is drawn.
  Font(std::vector<std::string> files, TexturePages& pages);
  ~Font() override;

  bool IsUsable() const;
  /// `outline`: the letter grown by that many pixels all around, to lie below the letter itself.
  const Glyph& GetGlyph(uint32_t letter, int size, bool isBold, int outline);
  float Advance(uint32_t letter, int size, bool isBold);
  float Kerning(uint32_t left, uint32_t right, int size);
  float Ascent(int size);
  float Descent(int size);
  float LineHeight(int size);

 private:
  /// The files, opened at each size that is asked for.
  class Faces;
  struct GlyphKey {
    uint32_t Letter;
    int Size;
    int Outline;
    bool IsBold;
    bool operator==(const GlyphKey&) const = default;
  };
  struct GlyphKeyHash {
    size_t operator()(const GlyphKey& key) const {
      return key.Letter * 1000003u + static_cast<uint32_t>(key.Size) * 8191u +
             static_cast<uint32_t>(key.Outline) * 31u + key.IsBold;
    }
  };

  const std::unique_ptr<Faces> _faces;
  TexturePages& _pages;
  std::unordered_map<uint64_t, float> _advances;
  std::unordered_map<GlyphKey, Glyph, GlyphKeyHash> _glyphs;
};
