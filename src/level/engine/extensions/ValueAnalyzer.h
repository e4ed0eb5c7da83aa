#pragma once

#include <vector>

#include "framework/core/Fields.h"

/// Statistics of a list of values.
class ValueAnalyzer {
 public:
  void Describe(Fields& fields);
  /// To find the mode, values are rounded towards 0 to multiples of modeRange. An empty list changes nothing.
  void Compute(std::vector<double> values, double modeRange);

  std::vector<double> Values;
  double Average = 0, Median = 0;
  double Mode = 0, ModeCount = 0;
  double High = 0, Low = 0;
};
