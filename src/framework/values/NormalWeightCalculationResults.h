#pragma once

#include <span>
#include <string>

#include "framework/core/OrderedMap.h"

class Random;

using Weights = OrderedMap<std::string, float>;

/// Keys with their shares, for choosing one by plain weights. The outcome depends on the order of the keys.
class NormalWeightCalculationResults : public Weights {
 public:
  static NormalWeightCalculationResults ConvertToPercentages(const Weights& weights);
  static std::string Roll(const Weights& weights, Random& random);
  /// Empty for an empty table.
  std::string Roll(Random& random) const;
};

/// Keys with their shares, made from weights that may be zero or negative.
class ZeroBasedWeightCalculationResults : public Weights {
 public:
  static ZeroBasedWeightCalculationResults ConvertToPercentages(const Weights& weights);
  /// The same in place, for who has no need of the keys.
  static void ConvertToPercentages(std::span<float> weights);
  /// These shares with some keys raised or lowered; the others share what is left as before. Empty when a key
  /// is unknown.
  ZeroBasedWeightCalculationResults CalculateDesiredPercentages(const Weights& adjustmentsByKey) const;
  /// Weights that give these shares, the smallest being 0.
  Weights ToWeights() const;

  /// The shares that older levels were tuned for.
  static ZeroBasedWeightCalculationResults OriginalFormula(const Weights& weights);
  static Weights UpgradeFromOldFormula(const Weights& originalWeights);
};
