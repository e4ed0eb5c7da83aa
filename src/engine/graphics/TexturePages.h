#pragma once

#include <vector>

#include "engine/graphics/Texture.h"

/// Packs many small pictures into few large textures, so that what lies side by side on screen is drawn
/// together. Sprites and letters share the pages. Owned by Graphics.
class TexturePages {
 public:
  /// Where a picture ended up, as texture coordinates.
  struct Place {
    std::shared_ptr<Texture> Page;
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
  };
  static constexpr int PageSize = 2048;

  /// `pixels` are premultiplied, row after row. A picture too large for a page gets a texture of its own.
  Place Add(int width, int height, const uint32_t* pixels);
  /// Forgets all pages. What still shows something from them keeps them alive.
  void Clear() { _pages.clear(); }

 private:
  /// A stretch of the upper outline of what a page holds already.
  struct Step {
    int Left, Width, Height;
  };
  struct Page {
    std::shared_ptr<Texture> Image;
    std::vector<Step> Outline;
  };
  static bool Fit(Page& page, int width, int height, int& left, int& top);
  std::vector<Page> _pages;
};
