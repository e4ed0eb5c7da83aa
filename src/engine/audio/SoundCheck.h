#pragma once

#include <string_view>

/// Returns whether the data is a sound that can safely be decoded: uncompressed WAV or Vorbis, up to ten
/// minutes. The sound library trusts the file's own size information.
bool IsSound(std::string_view bytes);
