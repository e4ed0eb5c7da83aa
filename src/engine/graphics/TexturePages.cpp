#include "engine/graphics/TexturePages.h"

namespace {

/// The picture with its outermost pixels repeated once around it, so that smoothing at its edge finds itself
/// and not its neighbour on the page.
std::vector<uint32_t> WithRepeatedEdge(int width, int height, const uint32_t* pixels) {
  std::vector<uint32_t> framed(static_cast<size_t>(width + 2) * (height + 2));
  for (int row = 0; row < height + 2; ++row) {
    const uint32_t* from = pixels + static_cast<size_t>(std::clamp(row - 1, 0, height - 1)) * width;
    uint32_t* to = &framed[static_cast<size_t>(row) * (width + 2)];
    to[0] = from[0];
    std::copy(from, from + width, to + 1);
    to[width + 1] = from[width - 1];
  }
  return framed;
}

}  // namespace

TexturePages::Place TexturePages::Add(int width, int height, const uint32_t* pixels) {
  if (width <= 0 || height <= 0) return {};
  const int framedWidth = width + 2, framedHeight = height + 2;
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
  page->Image->Write(left, top, framedWidth, framedHeight, WithRepeatedEdge(width, height, pixels).data(),
                     framedWidth);
  constexpr float unit = 1.0f / PageSize;
  return {page->Image, (left + 1) * unit, (top + 1) * unit, (left + 1 + width) * unit,
          (top + 1 + height) * unit};
}

bool TexturePages::Fit(Page& page, int width, int height, int& left, int& top) {
  // The lowest place along the outline where the picture fits.
  auto& outline = page.Outline;
  size_t best = outline.size();
  top = PageSize;
  for (size_t i = 0; i < outline.size(); ++i) {
    if (outline[i].Left + width > PageSize) break;
    int level = 0;
    for (size_t j = i; j < outline.size() && outline[j].Left < outline[i].Left + width; ++j) {
      level = std::max(level, outline[j].Height);
    }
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
  if (end < outline.size() && outline[end].Left < right) {
    outline[end].Width -= right - outline[end].Left;
    outline[end].Left = right;
  }
  outline.erase(outline.begin() + best, outline.begin() + end);
  outline.insert(outline.begin() + best, {left, width, top + height});
  return true;
}
