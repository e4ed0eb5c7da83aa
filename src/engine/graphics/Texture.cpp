#include "engine/graphics/Texture.h"

#include <cstring>

std::shared_ptr<Texture> Texture::Make(int width, int height, bool hasWhiteCorner) {
  struct Makeable : Texture {};
  auto texture = std::make_shared<Makeable>();
  texture->_width = width;
  texture->_height = height;
  // A page fills from its top: rows that hold nothing yet take no time either.
  texture->_pixels.reserve(static_cast<size_t>(width) * height);
  texture->_hasWhiteCorner = hasWhiteCorner;
  if (hasWhiteCorner) {
    const std::vector<uint32_t> white(16, 0xffffffffu);
    texture->Write(0, 0, 4, 4, white.data(), 4);
  }
  return texture;
}

void Texture::Write(int left, int top, int width, int height, const uint32_t* pixels, int stride) {
  // With the row below, which smoothing looks at.
  const size_t used = static_cast<size_t>(std::min(top + height + 1, _height)) * _width;
  if (used > _pixels.size()) _pixels.resize(used);
  for (int row = 0; row < height; ++row) {
    std::memcpy(&_pixels[static_cast<size_t>(top + row) * _width + left],
                pixels + static_cast<size_t>(row) * stride, sizeof(uint32_t) * width);
  }
  const Area area{left, top, left + width, top + height};
  _changes = _changes.IsEmpty()
                 ? area
                 : Area{std::min(_changes.Left, area.Left), std::min(_changes.Top, area.Top),
                        std::max(_changes.Right, area.Right), std::max(_changes.Bottom, area.Bottom)};
}

Texture::Area Texture::TakeChanges() {
  return std::exchange(_changes, {});
}
