#include "engine/audio/Resample.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace {

constexpr int One = 1 << 14;

/// Weights of the neighbours of a point between two samples, in units of 1 / One: a sinc function, which
/// removes the frequencies that the new rate can't represent, with a Hann window.
std::vector<int> MakeWeights(int reach, double fraction, double cutoff) {
  std::vector<int> weights;
  for (int i = 1 - reach; i <= reach; ++i) {
    const double distance = i - fraction, angle = std::numbers::pi * distance * cutoff;
    const double sinc = angle == 0 ? 1 : std::sin(angle) / angle;
    const double window = (1 + std::cos(std::numbers::pi * distance / reach)) / 2;
    weights.push_back(static_cast<int>(std::lround(One * cutoff * sinc * window)));
  }
  return weights;
}

}  // namespace

std::vector<int16_t> Resample(std::vector<int16_t> samples, int channels, int rate, int newRate) {
  const auto width = static_cast<size_t>(channels);
  const size_t frames = samples.size() / width;
  if (frames == 0) return {};
  // The new samples are at a few different positions between the old ones.
  const int common = std::gcd(rate, newRate);
  const auto phases = static_cast<size_t>(newRate / common), step = static_cast<size_t>(rate / common);
  const int reach = phases == 1 ? 1 : 12;
  std::vector<std::vector<int>> weights;
  for (size_t phase = 0; phase < phases; ++phase)
    weights.push_back(MakeWeights(reach, static_cast<double>(phase) / static_cast<double>(phases),
                                  std::min(1.0, static_cast<double>(newRate) / rate)));

  // Surrounds the sound with its own end and beginning.
  std::vector<int16_t> before;
  const size_t margin = static_cast<size_t>(reach) - 1;
  for (size_t i = 0; i < margin * width; ++i)
    before.push_back(samples[(samples.size() * margin - margin * width + i) % samples.size()]);
  for (size_t i = 0; i <= margin * width + width; ++i) samples.push_back(samples[i]);
  samples.insert(samples.begin(), before.begin(), before.end());

  std::vector<int16_t> converted((frames * phases + step / 2) / step * 2);
  const size_t right = width > 1 ? 1 : 0;
  const int16_t* start = samples.data();
  size_t phase = 0;
  for (size_t i = 0; i < converted.size(); i += 2) {
    int sums[2] = {One / 2, One / 2};
    const int16_t* sample = start;
    for (const int weight : weights[phase]) {
      sums[0] += weight * sample[0];
      sums[1] += weight * sample[right];
      sample += width;
    }
    for (size_t side = 0; side < 2; ++side)
      converted[i + side] = static_cast<int16_t>(std::clamp(sums[side] / One, -32768, 32767));
    for (phase += step; phase >= phases; phase -= phases) start += width;
  }
  return converted;
}
