#include "engine/graphics/Font.h"

#include <algorithm>
#include <cmath>

#include <SDL_ttf.h>

namespace {

struct Coverage {
  int Width = 0, Height = 0;
  std::vector<uint8_t> Parts;
};

/// Returns the letter, enlarged by `by` pixels on all sides.
Coverage Grow(const Coverage& letter, int by) {
  Coverage grown{letter.Width + 2 * by, letter.Height + 2 * by, {}};
  grown.Parts.resize(static_cast<size_t>(grown.Width) * grown.Height);
  for (int dy = -by; dy <= by; ++dy) {
    for (int dx = -by; dx <= by; ++dx) {
      // Pixels at the edge of the brush count partially, for antialiasing.
      const float inside =
          std::clamp(by + 0.5f - std::hypot(static_cast<float>(dx), static_cast<float>(dy)), 0.0f, 1.0f);
      const int weight = static_cast<int>(inside * 256);
      if (weight == 0) continue;
      for (int y = 0; y < letter.Height; ++y) {
        const uint8_t* from = &letter.Parts[static_cast<size_t>(y) * letter.Width];
        uint8_t* to = &grown.Parts[static_cast<size_t>(y + by + dy) * grown.Width + by + dx];
        for (int x = 0; x < letter.Width; ++x) {
          to[x] = std::max(to[x], static_cast<uint8_t>(from[x] * weight >> 8));
        }
      }
    }
  }
  return grown;
}

}  // namespace

class Font::Faces {
 public:
  explicit Faces(std::vector<std::string> files) {
    if (!TTF_WasInit()) TTF_Init();
    for (std::string& file : files) _faces.push_back({std::move(file)});
  }
  ~Faces() {
    for (const Face& face : _faces) {
      if (face.Opened) TTF_CloseFont(face.Opened);
    }
  }

  /// Returns null if no file can be opened. The face keeps this size until the next call of First or For.
  TTF_Font* First(int size) {
    for (Face& face : _faces) {
      if (TTF_Font* opened = Open(face, size)) return opened;
    }
    return nullptr;
  }
  /// Returns the first face that contains the letter, or null. See First for its size.
  TTF_Font* For(uint32_t letter, int size) {
    for (Face& face : _faces) {
      TTF_Font* opened = Open(face, size);
      if (opened && TTF_GlyphIsProvided32(opened, letter)) return opened;
    }
    return nullptr;
  }

 private:
  struct Face {
    std::string File;
    /// Null until the first use, and if the file is unreadable.
    TTF_Font* Opened = nullptr;
    /// 0 until the first use.
    int Size = 0;
  };

  // Opening a Chinese font takes 20 ms and 2 MiB, so it is opened only when needed, and once for all sizes.
  static TTF_Font* Open(Face& face, int size) {
    if (face.Size == 0) {
      face.Opened = TTF_OpenFont(face.File.c_str(), size);
    } else if (face.Opened && face.Size != size) {
      TTF_SetFontSize(face.Opened, size);
    }
    face.Size = size;
    return face.Opened;
  }

  std::vector<Face> _faces;
};

Font::Font(std::vector<std::string> files, TexturePages& pages)
    : _faces(std::make_unique<Faces>(std::move(files))), _pages(pages) {
  _pageChanges = _pages.Cleared.Listen([this] { MoveLetters(); });
}
Font::~Font() = default;

bool Font::IsUsable() const {
  return _faces->First(32);
}

bool Font::HasLetter(uint32_t letter) const {
  return _faces->For(letter, 32);
}

void Font::MoveLetters() {
  std::erase_if(_glyphs, [](const auto& known) { return known.second.use_count() == 1; });
  for (const auto& [key, glyph] : _glyphs) {
    if (!glyph->IsEmpty()) glyph->Picture = _pages.Add(glyph->Picture);
  }
}

std::shared_ptr<const Glyph> Font::GetGlyph(uint32_t letter, int size, bool isBold, int outline) {
  const GlyphKey key{letter, size, outline, isBold};
  if (const auto known = _glyphs.find(key); known != _glyphs.end()) return known->second;
  const auto glyph = _glyphs[key] = std::make_shared<Glyph>();
  TTF_Font* face = _faces->For(letter, size);
  if (!face) return glyph;
  int left = 0;
  TTF_SetFontStyle(face, isBold ? TTF_STYLE_BOLD : TTF_STYLE_NORMAL);
  TTF_GlyphMetrics32(face, letter, &left, nullptr, nullptr, nullptr, nullptr);
  SDL_Surface* surface = TTF_RenderGlyph32_Blended(face, letter, {255, 255, 255, 255});
  TTF_SetFontStyle(face, TTF_STYLE_NORMAL);
  if (!surface) return glyph;

  // The surface has the height of a line, so empty rows and columns are removed.
  const auto alpha = [&](int x, int y) {
    const char* row = static_cast<const char*>(surface->pixels) + static_cast<size_t>(y) * surface->pitch;
    return static_cast<uint8_t>(reinterpret_cast<const uint32_t*>(row)[x] >> 24);
  };
  SDL_Rect ink{surface->w, surface->h, 0,
               0};  // w and h contain the right and bottom edge until the scan is complete
  for (int y = 0; y < surface->h; ++y) {
    for (int x = 0; x < surface->w; ++x) {
      if (!alpha(x, y)) continue;
      ink = {std::min(ink.x, x), std::min(ink.y, y), std::max(ink.w, x + 1), std::max(ink.h, y + 1)};
    }
  }
  if (ink.w > ink.x) {
    Coverage coverage{ink.w - ink.x, ink.h - ink.y, {}};
    for (int y = ink.y; y < ink.h; ++y) {
      for (int x = ink.x; x < ink.w; ++x) coverage.Parts.push_back(alpha(x, y));
    }
    if (outline > 0) coverage = Grow(coverage, outline);
    std::vector<uint32_t> pixels(coverage.Parts.size());
    for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = coverage.Parts[i] * 0x01010101u;
    glyph->Picture = _pages.Add(coverage.Width, coverage.Height, pixels.data());
    glyph->Left = static_cast<float>(ink.x + std::min(0, left) - outline);
    glyph->Bottom = static_cast<float>(TTF_FontAscent(face) - ink.h - outline);
    glyph->Width = static_cast<float>(coverage.Width);
    glyph->Height = static_cast<float>(coverage.Height);
  }
  SDL_FreeSurface(surface);
  return glyph;
}

float Font::Advance(uint32_t letter, int size, bool isBold) {
  const uint64_t key = static_cast<uint64_t>(size) << 32 | letter << 1 | isBold;
  if (const auto known = _advances.find(key); known != _advances.end()) return known->second;
  int advance = 0;
  if (TTF_Font* face = _faces->For(letter, size)) {
    TTF_SetFontStyle(face, isBold ? TTF_STYLE_BOLD : TTF_STYLE_NORMAL);
    TTF_GlyphMetrics32(face, letter, nullptr, nullptr, nullptr, nullptr, &advance);
    TTF_SetFontStyle(face, TTF_STYLE_NORMAL);
  }
  return _advances[key] = static_cast<float>(advance);
}

float Font::Ascent(int size) {
  TTF_Font* face = _faces->First(size);
  return face ? static_cast<float>(TTF_FontAscent(face)) : 0;
}

float Font::Descent(int size) {
  TTF_Font* face = _faces->First(size);
  return face ? static_cast<float>(-TTF_FontDescent(face)) : 0;
}

float Font::LineHeight(int size) {
  TTF_Font* face = _faces->First(size);
  return face ? static_cast<float>(TTF_FontLineSkip(face)) : 0;
}
