#pragma once

#include <vector>

#include "engine/graphics/Texture.h"
#include "framework/core/Signal.h"

/// Packs many small pictures into few large textures, which reduces the number of batches. Shared by sprites
/// and letters. Owned by Graphics.
class TexturePages {
 public:
  /// Texture and texture coordinates of a picture.
  struct Place {
    std::shared_ptr<Texture> Page;
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
  };
  static constexpr int PageSize = 2048;

  /// pixels: premultiplied, row by row. Pictures that are too large for a page get their own texture.
  Place Add(int width, int height, const uint32_t* pixels);
  /// Adds a copy of a picture from a removed page.
  Place Add(const Place& removed);
  /// Removes all pages, to replace their pictures. A page stays in memory while one of its pictures is used.
  void Clear();
  /// Sent after `Clear`. Listeners add their pictures again.
  Signal<> Cleared;

 private:
  /// Range of columns in which the topmost `Height` rows are used.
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
