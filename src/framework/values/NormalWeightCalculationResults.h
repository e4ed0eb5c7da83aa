#pragma once

#include <span>
#include <string>

#include "framework/core/OrderedMap.h"

class Random;

using Weights = OrderedMap<std::string, float>;

/// Probabilities by key, proportional to the weights. The order of the keys affects the result of Roll.
class NormalWeightCalculationResults : public Weights {
 public:
  static NormalWeightCalculationResults ConvertToPercentages(const Weights& weights);
  static std::string Roll(const Weights& weights, Random& random);
  /// Returns an empty key for an empty table.
  std::string Roll(Random& random) const;
};

/// Probabilities by key, calculated from weights that may be zero or negative.
class ZeroBasedWeightCalculationResults : public Weights {
 public:
  static ZeroBasedWeightCalculationResults ConvertToPercentages(const Weights& weights);
  /// Converts the weights in place, without keys.
  static void ConvertToPercentages(std::span<float> weights);
  /// Returns the probabilities after adding the adjustments. Keys without an adjustment share the rest in the
  /// same proportions as before. Returns an empty table if a key is unknown.
  ZeroBasedWeightCalculationResults CalculateDesiredPercentages(const Weights& adjustmentsByKey) const;
  /// Returns weights that `ConvertToPercentages` converts to these probabilities. The smallest weight is 0.
  /// All probabilities must be above 0.
  Weights ToWeights() const;

  /// Old formula for the probabilities, for which older levels were tuned.
  static ZeroBasedWeightCalculationResults OriginalFormula(const Weights& weights);
  static Weights UpgradeFromOldFormula(const Weights& originalWeights);
};
