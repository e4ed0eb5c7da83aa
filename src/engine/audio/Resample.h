#pragma once

#include <cstdint>
#include <vector>

/// Converts interleaved samples to stereo with another sample rate. Treats the sound as a loop, so that loops
/// stay seamless.
std::vector<int16_t> Resample(std::vector<int16_t> samples, int channels, int rate, int newRate);
