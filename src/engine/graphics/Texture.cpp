/*
 * Holds an image in memory and merges the areas written into one rectangle, which TakeChanges
 * hands over and resets.
 */
#include "engine/graphics/Texture.h"

#include <algorithm>
#include <cstring>
#include <new>
#include <vector>

std::shared_ptr<Texture> Texture::Make(int width, int height, bool hasWhiteCorner) {
  // Lets make_shared construct a texture despite the private constructor.
  struct Makeable : Texture {};
  auto texture = std::make_shared<Makeable>();
  texture->_width = width;
  texture->_height = height;
  const size_t count = static_cast<size_t>(width) * height;
  texture->_pixels.reset(static_cast<uint32_t*>(std::calloc(count, sizeof(uint32_t))));
  // calloc may return null for zero pixels, which isn't a failure.
  if (count > 0 && !texture->_pixels) throw std::bad_alloc();
  texture->_hasWhiteCorner = hasWhiteCorner;
  if (hasWhiteCorner) {
    const std::vector<uint32_t> white(16, 0xffffffffu);
    texture->Write(0, 0, 4, 4, white.data(), 4);
  }
  return texture;
}

void Texture::Write(int left, int top, int width, int height, const uint32_t* pixels, int stride) {
  for (int row = 0; row < height; ++row) {
    // Nothing is clipped, so the block must lie inside the texture.
    std::memcpy(&_pixels[static_cast<size_t>(top + row) * _width + left],
                pixels + static_cast<size_t>(row) * stride, sizeof(uint32_t) * width);
  }
  const Area area{left, top, left + width, top + height};
  // Blocks 0, 0, 4, 4 and 10, 10, 12, 12 merge into 0, 0, 12, 12, including the unchanged pixels
  // between them.
  _changes = _changes.IsEmpty()
                 ? area
                 : Area{std::min(_changes.Left, area.Left), std::min(_changes.Top, area.Top),
                        std::max(_changes.Right, area.Right), std::max(_changes.Bottom, area.Bottom)};
}

Texture::Area Texture::TakeChanges() {
  return std::exchange(_changes, {});
}
