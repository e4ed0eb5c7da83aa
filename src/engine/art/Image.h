#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// An image in memory, with premultiplied RGBA pixels.
struct Image {
  int Width = 0, Height = 0;
  std::vector<uint32_t> Pixels;

  /// Decodes a PNG file. Returns nothing if it is invalid or a side is longer than 4096 pixels.
  static std::optional<Image> Decode(std::span<const char> bytes);
  /// Returns nothing if the image is empty.
  std::vector<uint8_t> ToPng() const;
  bool SavePng(const std::filesystem::path& file) const;
};
