#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// A picture in memory: premultiplied pixels in the byte order R, G, B, A.
struct Image {
  int Width = 0, Height = 0;
  std::vector<uint32_t> Pixels;

  /// Decodes the bytes of a PNG, JPEG or other common picture file; nothing when they aren't one.
  static std::optional<Image> Decode(std::span<const char> bytes);
  bool SavePng(const std::filesystem::path& file) const;
};
