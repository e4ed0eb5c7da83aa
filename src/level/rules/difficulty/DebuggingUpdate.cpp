/*
 * Describes the debugging data of the difficulty adjustment and sums up the attempts made for a
 * new piece. The summaries are computed from Attempts and ResultingMatchValue on each call and
 * change nothing.
 */
#include "level/rules/difficulty/DebuggingUpdate.h"

#include <algorithm>

void ManipulationAttempt::Describe(Fields& fields) {
  fields("PreviousValue", PreviousValue);
  fields("NewValue", NewValue);
  fields("DesiredMatchValue", DesiredMatchValue);
}

void ManipulationResult::Describe(Fields& fields) {
  fields("Location", Location);
  fields("Attempts", Attempts);
  fields("ResultingMatchValue", ResultingMatchValue);
  fields("OptInfluencerLocation", OptInfluencerLocation);
  fields("AllPossibleInfluencerLocations", AllPossibleInfluencerLocations);
}

std::vector<std::string> ManipulationResult::GetDesiredOptions() const {
  std::vector<std::string> options;
  for (const ManipulationAttempt& attempt : Attempts) options.push_back(attempt.DesiredMatchValue);
  return options;
}

std::string ManipulationResult::GetDisplayOfDesiredOptions() const {
  std::string text = "(";
  for (const std::string& option : GetDesiredOptions()) {
    // Takes the part after the first underscore, up to a second one if present: "match_RED" gives
    // "RED". Without an underscore, npos + 1 wraps to 0 and the whole text is used.
    const size_t start = option.find('_') + 1;
    text += option.substr(start, option.find('_', start) - start) + ",";
  }
  return text + ")";
}

float ManipulationResult::CalculateTotalOriginalPercentage() const {
  float total = 0;
  for (const ManipulationAttempt& attempt : Attempts) total += attempt.PreviousValue;
  return total;
}

float ManipulationResult::CalculateTotalNewPercentage() const {
  float total = 0;
  for (const ManipulationAttempt& attempt : Attempts) total += attempt.NewValue;
  return total;
}

// Succeeds if the resulting colour occurs within a desired option, as "RED" does in "match_RED".
// Without attempts the result is false.
bool ManipulationResult::WasSuccessful() const {
  return std::ranges::any_of(Attempts, [&](const ManipulationAttempt& attempt) {
    return attempt.DesiredMatchValue.find(ResultingMatchValue) != std::string::npos;
  });
}

void DebuggingUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ActiveCurveValue", ActiveCurveValue);
  fields("ActiveProgressionValue", ActiveProgressionValue);
  fields("ActiveTiers", ActiveTiers);
  fields("Results", Results);
}
