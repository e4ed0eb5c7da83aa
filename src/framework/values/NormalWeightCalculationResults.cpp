/*
 * Turns weights into shares of a whole and draws keys by them. The normal variant divides each
 * weight by the sum. The zero-based variant first shifts low weights up, so that zero and negative
 * ones also get a share. ToWeights reverses that conversion, which lets weights made for the old
 * formula be carried over to the new one.
 */
#include "framework/values/NormalWeightCalculationResults.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "framework/values/RandomCreator.h"

namespace {

constexpr float SmallestShare = 0.00001f;
constexpr float LargestShare = 0.99999f;

float Sum(const Weights& weights) {
  float sum = 0;
  for (const auto& [key, weight] : weights) sum += weight;
  return sum;
}

float Smallest(const Weights& weights) {
  float low = std::numeric_limits<float>::max();
  for (const auto& [key, weight] : weights) low = std::min(low, weight);
  return low;
}

template <class Results>
Results SharesOf(const Weights& weights) {
  Results shares;
  for (const auto& [key, weight] : weights) shares.Set(key, weight);
  const float sum = Sum(shares);
  // Without a positive sum, each share is 0 instead of the result of a division by zero.
  for (auto& [key, share] : shares) share = sum > 0 ? share / sum : 0;
  return shares;
}

}  // namespace

NormalWeightCalculationResults NormalWeightCalculationResults::ConvertToPercentages(const Weights& weights) {
  return SharesOf<NormalWeightCalculationResults>(weights);
}

std::string NormalWeightCalculationResults::Roll(const Weights& weights, Random& random) {
  return ConvertToPercentages(weights).Roll(random);
}

std::string NormalWeightCalculationResults::Roll(Random& random) const {
  // Draws up to the real sum, since rounding can leave it slightly off 1. With shares 0.25 and
  // 0.75, a draw of 0.2 gives the first key and 0.6 the second.
  const float drawn = static_cast<float>(RandomCreator::RandDouble(0, Sum(*this), random));
  float sum = 0;
  std::string last;
  for (const auto& [key, share] : *this) {
    sum += share;
    if (drawn <= sum) return key;
    last = key;
  }
  return last;
}

ZeroBasedWeightCalculationResults ZeroBasedWeightCalculationResults::ConvertToPercentages(
    const Weights& weights) {
  std::vector<float> values = weights.Values();
  ConvertToPercentages(values);
  ZeroBasedWeightCalculationResults shares;
  // Shares are matched to keys by position, so Values must have the same order as the loop.
  auto share = values.begin();
  for (const auto& [key, weight] : weights) shares.Set(key, *share++);
  return shares;
}

void ZeroBasedWeightCalculationResults::ConvertToPercentages(std::span<float> weights) {
  float low = std::numeric_limits<float>::max();
  for (float weight : weights) low = std::min(low, weight);
  // Lifts the smallest weight to at least 1: for -2, 0 and 1 the shift is 3, which gives 1, 3 and
  // 4, and shares of 0.125, 0.375 and 0.5.
  const float shift = low < 1 ? std::abs(low) + 1 : 0;
  float sum = 0;
  for (float& weight : weights) sum += weight += shift;
  for (float& weight : weights) weight = sum > 0 ? weight / sum : 0;
}

ZeroBasedWeightCalculationResults ZeroBasedWeightCalculationResults::CalculateDesiredPercentages(
    const Weights& adjustmentsByKey) const {
  Weights desired;
  for (const auto& [key, adjustment] : adjustmentsByKey) {
    const float* current = Find(key);
    if (!current) return {};
    desired.Set(key, *current + adjustment);
  }
  const float sum = Sum(desired);
  float remainingDesired = 1;
  float remainingCurrent = 1;
  for (auto& [key, share] : desired) {
    // Scales the adjusted keys down together, so that the others keep a tiny rest: two keys at 0.8
    // each become 0.499995.
    if (sum > LargestShare) share = share / sum * LargestShare;
    remainingDesired -= std::clamp(share, SmallestShare, LargestShare);
    remainingCurrent -= At(key);
  }
  ZeroBasedWeightCalculationResults shares;
  for (const auto& [key, current] : *this) {
    const float* adjusted = desired.Find(key);
    // With shares 0.5, 0.3 and 0.2 and 0.1 added to the first, 0.4 remains for keys that had 0.5,
    // so they get 0.24 and 0.16.
    shares.Set(key, adjusted ? *adjusted : remainingDesired * (current / remainingCurrent));
  }
  return shares;
}

Weights ZeroBasedWeightCalculationResults::ToWeights() const {
  const float low = Smallest(*this);
  Weights weights;
  // Shares 0.125, 0.375 and 0.5 become 0, 2 and 3. Converting these adds 1 to each, which restores
  // the proportions 1, 3 and 4.
  for (const auto& [key, share] : *this) weights.Set(key, low > 0 ? share / low - 1 : share);
  return weights;
}

ZeroBasedWeightCalculationResults ZeroBasedWeightCalculationResults::OriginalFormula(const Weights& weights) {
  const float low = Smallest(weights);
  ZeroBasedWeightCalculationResults shares;
  // Each key gets 100 divided by the number of keys, plus its distance from the smallest weight: 0
  // and 50 become 50 and 100, so one third and two thirds.
  for (const auto& [key, weight] : weights)
    shares.Set(key, 100.0f / static_cast<float>(weights.size()) - low + weight);
  const float sum = Sum(shares);
  for (auto& [key, share] : shares) share /= sum;
  return shares;
}

Weights ZeroBasedWeightCalculationResults::UpgradeFromOldFormula(const Weights& originalWeights) {
  return OriginalFormula(originalWeights).ToWeights();
}
