#include "engine/audio/Resample.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

/// Number of old samples on each side of a new one that determine its value.
constexpr int Reach = 12;
/// Weights are multiples of 1 / One.
constexpr int One = 1 << 14;
using Weights = std::array<int16_t, 2 * Reach>;

/// Weights of the neighbours of a point between two samples: a sinc function, which removes the frequencies
/// that the new rate can't represent, with a Hann window.
Weights MakeWeights(double fraction, double cutoff) {
  Weights weights;
  for (int i = 0; i < 2 * Reach; ++i) {
    const double distance = i + 1 - Reach - fraction, angle = std::numbers::pi * distance * cutoff;
    const double sinc = angle == 0 ? 1 : std::sin(angle) / angle;
    const double window = (1 + std::cos(std::numbers::pi * distance / Reach)) / 2;
    weights[static_cast<size_t>(i)] = static_cast<int16_t>(std::lround(One * cutoff * sinc * window));
  }
  return weights;
}

/// Kept in this form, the sum is calculated with vector instructions.
int Sum(const int16_t* samples, const Weights& weights) {
  int sum = 0;
  for (size_t i = 0; i < weights.size(); ++i) sum += samples[i] * weights[i];
  return sum;
}

}  // namespace

std::vector<int16_t> Resample(std::vector<int16_t> samples, int channels, int rate, int newRate) {
  if (channels == 2 && rate == newRate) return samples;
  const auto width = static_cast<size_t>(channels);
  const size_t frames = samples.size() / width;
  if (frames == 0) return {};
  // The new samples are at a few different positions between the old ones.
  const int common = std::gcd(rate, newRate);
  const auto phases = static_cast<size_t>(newRate / common), step = static_cast<size_t>(rate / common);
  std::vector<Weights> weights;
  for (size_t phase = 0; phase < phases; ++phase)
    weights.push_back(MakeWeights(static_cast<double>(phase) / static_cast<double>(phases),
                                  std::min(1.0, static_cast<double>(newRate) / rate)));

  std::vector<int16_t> converted((frames * phases + step / 2) / step * 2);
  for (size_t side = 0; side < 2; ++side) {
    // Samples of a channel, between copies of its end and its beginning.
    std::vector<int16_t> channel(frames + 2 * Reach);
    for (size_t i = 0; i < channel.size(); ++i)
      channel[i] = samples[(i + 1 + Reach * (frames - 1)) % frames * width + std::min(side, width - 1)];
    const int16_t* start = channel.data();
    size_t phase = 0;
    for (size_t i = side; i < converted.size(); i += 2) {
      const int value = (Sum(start, weights[phase]) + One / 2) >> 14;
      converted[i] = static_cast<int16_t>(std::clamp(value, -32768, 32767));
      for (phase += step; phase >= phases; phase -= phases) ++start;
    }
  }
  return converted;
}
