#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/graphics/TexturePages.h"
#include "engine/resources/Resource.h"

/// A letter at a certain size. Lengths are in pixels, relative to the pen position on the baseline, with y
/// upwards.
struct Glyph {
  TexturePages::Place Picture;
  float Left = 0, Bottom = 0, Width = 0, Height = 0;
  bool IsEmpty() const { return Width <= 0; }
};

/// A font with fallbacks for missing letters. Letters that no file contains, such as most emoji, are left
/// out. Letters are rasterised on first use and stored in the texture pages. Loaded by its name in
/// "settings/graphics.json", for example "title".
class Font : public Resource {
 public:
  /// files: in order of preference; unreadable ones are skipped. If none is left, nothing is drawn.
  Font(std::vector<std::string> files, TexturePages& pages);
  ~Font() override;

  bool IsUsable() const;
  bool HasLetter(uint32_t letter) const;
  /// outline: number of pixels by which the letter is enlarged. The enlarged letter is drawn behind the
  /// normal one.
  std::shared_ptr<const Glyph> GetGlyph(uint32_t letter, int size, bool isBold, int outline);
  float Advance(uint32_t letter, int size, bool isBold);
  float Ascent(int size);
  float Descent(int size);
  float LineHeight(int size);

 private:
  /// The font files.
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

  /// Frees the letters that no text uses. The others would keep the removed texture pages in memory, so they
  /// are copied to new ones.
  void MoveLetters();

  const std::unique_ptr<Faces> _faces;
  TexturePages& _pages;
  /// By letter and size. Measuring a letter again is slow after each change of the face's size.
  std::unordered_map<uint64_t, float> _advances;
  std::unordered_map<GlyphKey, std::shared_ptr<Glyph>, GlyphKeyHash> _glyphs;
  Subscription _pageChanges;
};
