#include "engine/audio/SoundCheck.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr double MaxSeconds = 600;

/// Reads a little-endian number. Bytes beyond the end count as 0.
uint32_t Number(std::string_view bytes, size_t at, size_t count) {
  uint32_t number = 0;
  for (size_t i = 0; i < count && at + i < bytes.size(); ++i) {
    number |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[at + i])) << (8 * i);
  }
  return number;
}

bool IsSupportedFormat(uint32_t channels, uint32_t rate) {
  return (channels == 1 || channels == 2) && rate >= 8000 && rate <= 48000;
}

bool IsWav(std::string_view bytes) {
  if (!bytes.starts_with("RIFF") || bytes.substr(8, 8) != "WAVEfmt " || Number(bytes, 16, 4) < 16)
    return false;
  const uint32_t format = Number(bytes, 20, 2), channels = Number(bytes, 22, 2), rate = Number(bytes, 24, 4);
  const uint32_t frame = Number(bytes, 32, 2), bits = Number(bytes, 34, 2);
  return format == 1 && IsSupportedFormat(channels, rate) && (bits == 8 || bits == 16) &&
         frame == channels * bits / 8 && static_cast<double>(bytes.size()) <= MaxSeconds * rate * frame;
}

bool IsVorbis(std::string_view bytes) {
  constexpr size_t pageHeader = 27, firstPacket = pageHeader + 1;
  if (bytes.substr(firstPacket, 7) != "\x01vorbis") return false;
  const uint32_t channels = Number(bytes, firstPacket + 11, 1), rate = Number(bytes, firstPacket + 12, 4);
  const uint32_t largestBlock = 1u << (Number(bytes, firstPacket + 28, 1) >> 4);
  // The number of packets limits the length: each one is decoded to at most half a block of samples, however
  // small it is.
  double packets = 0;
  for (size_t at = 0; at < bytes.size();) {
    const bool isStart = Number(bytes, at + 5, 1) & 2;
    const size_t count = Number(bytes, at + 26, 1);
    const std::string_view sizes = bytes.substr(std::min(at + pageHeader, bytes.size()), count);
    // Only the first page may start a stream, since further streams could have a different format.
    if (bytes.substr(at, 4) != "OggS" || sizes.size() < count || isStart != (at == 0)) return false;
    at += pageHeader + count;
    for (const char size : sizes) {
      at += static_cast<uint8_t>(size);
      if (static_cast<uint8_t>(size) < 255) ++packets;
    }
  }
  return IsSupportedFormat(channels, rate) && packets * largestBlock / 2 <= MaxSeconds * rate;
}

}  // namespace

bool IsSound(std::string_view bytes) {
  constexpr size_t smallest = 44;  // a WAV file without samples
  return bytes.size() >= smallest && (IsWav(bytes) || IsVorbis(bytes));
}
