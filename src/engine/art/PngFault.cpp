/*
 * Walks the chunks of a PNG file up to IEND without decoding them, after checking the signature
 * and the size in the header.
 */
#include "engine/art/PngFault.h"

#include <cstdint>
#include <string_view>

// The library hangs on truncated files, and has faults with damaged images in other formats.
std::string FindPngFault(std::span<const char> bytes) {
  constexpr uint32_t maxSide = 4096;
  const auto number = [&](size_t at) {
    uint32_t value = 0;
    // PNG numbers are big-endian.
    for (size_t i = at; i < at + 4; ++i) value = value << 8 | static_cast<uint8_t>(bytes[i]);
    return value;
  };
  // 33 bytes are the signature (8) and the complete IHDR chunk (25).
  if (bytes.size() < 33 || std::string_view(bytes.data(), 8) != "\x89PNG\r\n\x1a\n")
    return "it isn't a PNG file";
  const uint32_t width = number(16), height = number(20);
  if (width > maxSide || height > maxSide) {
    return "it has " + std::to_string(width) + " x " + std::to_string(height) + " pixels, but at most " +
           std::to_string(maxSide) + " are possible on each side";
  }
  for (size_t at = 8; at + 12 <= bytes.size();) {
    if (std::string_view(&bytes[at + 4], 4) == "IEND") return "";
    // The 12 bytes are the chunk's length, type and CRC. Adding as size_t prevents a 32-bit
    // overflow with huge lengths.
    at += size_t{12} + number(at);
  }
  return "its end is missing";
}
