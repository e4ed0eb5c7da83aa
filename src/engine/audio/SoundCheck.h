#pragma once

#include <string_view>

/// Whether these are the bytes of a sound that may be decoded: plain WAV or Vorbis of at most ten minutes.
/// The library behind us trusts what a file says of itself, and unpacks whatever comes.
bool IsSound(std::string_view bytes);
