/*
 * Packs pictures into shared pages by tracking how far down each page's columns are used. `Add`
 * tries the pages in turn through `Fit`, which both finds a position and reserves it, then writes
 * the pixels with a one-pixel frame and returns coordinates that leave the frame out. Pictures too
 * large for a page fill a texture of their own. After `Clear`, an old place can still be passed to
 * the other `Add`, which reads its pixels back from the old page.
 */
#include "engine/graphics/TexturePages.h"

#include <algorithm>
#include <cmath>

namespace {

/// Repeats the outermost pixels around the picture. Otherwise interpolation at its edges would include
/// neighbouring pictures.
void WriteWithEdge(Texture& page, int left, int top, int width, int height, const uint32_t* pixels) {
  // Used for rows of width + 2 pixels and columns of height pixels, so it has room for either.
  std::vector<uint32_t> edge(std::max(width, height) + 2);
  const auto writeRow = [&](int row, int at) {
    const uint32_t* from = pixels + static_cast<size_t>(row) * width;
    edge[0] = from[0];
    std::copy(from, from + width, &edge[1]);
    edge[width + 1] = from[width - 1];
    page.Write(left, at, width + 2, 1, edge.data(), width + 2);
  };
  const auto writeColumn = [&](int column, int at) {
    // Leaves out the corners, since `writeRow` sets them by repeating its end pixels.
    for (int row = 0; row < height; ++row) edge[row] = pixels[static_cast<size_t>(row) * width + column];
    page.Write(at, top + 1, 1, height, edge.data(), 1);
  };
  writeRow(0, top);
  writeColumn(0, left);
  page.Write(left + 1, top + 1, width, height, pixels, width);
  writeColumn(width - 1, left + width + 1);
  writeRow(height - 1, top + height + 1);
}

}  // namespace

TexturePages::Place TexturePages::Add(int width, int height, const uint32_t* pixels) {
  if (width <= 0 || height <= 0) return {};
  const int framedWidth = width + 2, framedHeight = height + 2;
  // A new page starts with 4 rows in use. A framed picture that passes this check fits there, so
  // the second `Fit` can't fail.
  if (framedWidth > PageSize || framedHeight > PageSize - 4) {
    auto own = Texture::Make(width, height);
    own->Write(0, 0, width, height, pixels, width);
    return {own, 0, 0, 1, 1};
  }
  int left = 0, top = 0;
  auto page = std::find_if(_pages.begin(), _pages.end(),
                           [&](Page& each) { return Fit(each, framedWidth, framedHeight, left, top); });
  if (page == _pages.end()) {
    _pages.push_back({Texture::Make(PageSize, PageSize, true), {{0, PageSize, 4}}});
    page = std::prev(_pages.end());
    Fit(*page, framedWidth, framedHeight, left, top);
  }
  WriteWithEdge(*page->Image, left, top, width, height, pixels);
  constexpr float unit = 1.0f / PageSize;
  return {page->Image, (left + 1) * unit, (top + 1) * unit, (left + 1 + width) * unit,
          (top + 1 + height) * unit};
}

TexturePages::Place TexturePages::Add(const Place& removed) {
  // The place must have a page, which the empty one returned for a zero size lacks.
  const Texture& page = *removed.Page;
  const auto pixel = [](float share, int length) {
    return static_cast<int>(std::lround(share * static_cast<float>(length)));
  };
  const int left = pixel(removed.Left, page.Width()), top = pixel(removed.Top, page.Height());
  const int width = pixel(removed.Right, page.Width()) - left;
  const int height = pixel(removed.Bottom, page.Height()) - top;
  std::vector<uint32_t> pixels;
  pixels.reserve(static_cast<size_t>(width) * height);
  for (int row = top; row < top + height; ++row) {
    const uint32_t* from = page.Pixels() + static_cast<size_t>(row) * page.Width() + left;
    pixels.insert(pixels.end(), from, from + width);
  }
  return Add(width, height, pixels.data());
}

void TexturePages::Clear() {
  // Emptied before the signal, so that the listeners' pictures go to new pages.
  _pages.clear();
  Cleared();
}

bool TexturePages::Fit(Page& page, int width, int height, int& left, int& top) {
  // Finds the topmost position at which the picture fits.
  auto& outline = page.Outline;
  size_t best = outline.size();
  top = PageSize;
  for (size_t i = 0; i < outline.size(); ++i) {
    // The steps run from left to right, so later ones would reach even further past the page.
    if (outline[i].Left + width > PageSize) break;
    int level = 0;
    for (size_t j = i; j < outline.size() && outline[j].Left < outline[i].Left + width; ++j) {
      level = std::max(level, outline[j].Height);
    }
    // Strictly less, so the leftmost of equally high positions wins.
    if (level + height <= PageSize && level < top) {
      top = level;
      best = i;
    }
  }
  if (best == outline.size()) return false;
  left = outline[best].Left;
  const int right = left + width;
  size_t end = best;
  while (end < outline.size() && outline[end].Left + outline[end].Width <= right) ++end;
  // A partly covered step keeps its right part. Placing 12 x 12 on a new page leaves {0, 12, 16}
  // and {12, 2036, 4}.
  if (end < outline.size() && outline[end].Left < right) {
    outline[end].Width -= right - outline[end].Left;
    outline[end].Left = right;
  }
  outline.erase(outline.begin() + best, outline.begin() + end);
  outline.insert(outline.begin() + best, {left, width, top + height});
  return true;
}
