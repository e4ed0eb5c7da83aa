/*
 * Computes statistics in one pass over a sorted copy of the input, which replaces the results of
 * an earlier call.
 */
#include "level/engine/extensions/ValueAnalyzer.h"

#include <algorithm>
#include <map>
#include <numeric>

void ValueAnalyzer::Describe(Fields& fields) {
  fields("Values", Values);
  fields("Average", Average);
  fields("Median", Median);
  fields("Mode", Mode);
  fields("ModeCount", ModeCount);
  fields("High", High);
  fields("Low", Low);
}

void ValueAnalyzer::Compute(std::vector<double> values, double modeRange) {
  if (values.empty()) return;
  std::ranges::sort(values);
  Values = std::move(values);
  Low = Values.front();
  High = Values.back();
  // For an even number of values this is the upper of the two middle ones: 1, 2, 3, 4 gives 3.
  Median = Values[Values.size() / 2];
  Mode = ModeCount = 0;
  std::map<int64_t, int> counts;
  for (const double value : Values) {
    const auto bucket = static_cast<int64_t>(value / modeRange);
    const int count = ++counts[bucket];
    // Values come in ascending order, so on a tie the lower bucket stays the mode.
    if (count > ModeCount) {
      Mode = static_cast<double>(bucket) * modeRange;
      ModeCount = count;
    }
  }
  Average = std::accumulate(Values.begin(), Values.end(), 0.0) / static_cast<double>(Values.size());
}
