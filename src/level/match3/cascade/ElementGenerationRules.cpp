/*
 * Holds a generator's weighted options and draws one of them at random. Profiles become prototypes
 * through a creator, deltas shift the weights, and the weights are converted to shares from 0 to
 * 1, which a Draw walks through in order. One Choose overload computes the shares itself, the
 * other takes finished ones, such as those of a limiter. Both return the stored prototype, not a
 * new element.
 */
#include "level/match3/cascade/ElementGenerationRules.h"

#include <spdlog/fmt/fmt.h>

#include "framework/core/SharedKind.h"
#include "level/engine/board/IElementCreator.h"
#include "level/engine/session/LevelSessionRandomManager.h"

namespace {

/// A weighted random draw. Pass the probability of each option in order until `IsReachedBy` returns true.
class Draw {
 public:
  // Adds the share to a running sum and compares it with a number drawn from 0 to 1. With shares
  // 0.25, 0.25 and 0.5 and a drawn 0.6, the sums 0.25 and 0.5 are too low, and the third option is
  // chosen at 1.
  bool IsReachedBy(float share) { return _drawn <= (_sum += share); }

 private:
  // Drawn once per object, so a Draw serves a single choice.
  double _drawn = LevelSessionRandomManager::RandDouble(0, 1);
  float _sum = 0;
};

}  // namespace

void GenerationSetProfile::Describe(Fields& fields) {
  fields("Profile", Profile);
  fields("Weight", Weight);
}

void ElementGenerationRules::Add(GenerationSet set) {
  std::string key = GenRandomId();
  while (Contains(key)) key = GenRandomId();
  Set(key, std::move(set));
}

void ElementGenerationRules::AddProfile(const std::string& key, const GenerationSetProfile& profile,
                                        IElementCreator& creator) {
  // Without an element profile, the option keeps its key and weight but has no prototype, so it
  // still takes part in the draw.
  Set(key, {profile.Profile ? creator.Make(*profile.Profile) : nullptr, profile.Weight});
}

void ElementGenerationRules::Import(const Profiles& profiles, IElementCreator& creator) {
  for (const auto& [key, profile] : profiles) AddProfile(key, profile, creator);
}

ElementGenerationRules::Profiles ElementGenerationRules::Export() const {
  Profiles profiles;
  for (const auto& [key, set] : *this) {
    GenerationSetProfile profile;
    if (set.Example) profile.Profile = set.Example->ExportProfile();
    profile.Weight = set.Weight;
    profiles.Set(key, std::move(profile));
  }
  return profiles;
}

ElementGenerationRules ElementGenerationRules::Copy() const {
  ElementGenerationRules copy;
  for (const auto& [key, set] : *this) copy.Set(key, set.Copy());
  return copy;
}

std::string ElementGenerationRules::GetKeyForOption(const ElementOption& option) const {
  for (const auto& [key, set] : *this) {
    if (set.Example && ElementOption(*set.Example) == option) return key;
  }
  return "";
}

ElementGenerationRules ElementGenerationRules::BuildWeights(const GenerationDeltas* deltas) const {
  // Works on a plain copy, so the stored weights stay as they are. A weight of 3 with a delta of
  // -1 becomes 2 in the copy.
  ElementGenerationRules rules = *this;
  if (deltas) {
    for (const auto& [key, delta] : deltas->Adjustments) {
      if (GenerationSet* set = rules.Find(key)) set->Weight += delta;
    }
  }
  return rules;
}

ZeroBasedWeightCalculationResults ElementGenerationRules::CalculatePercentages() const {
  Weights weights;
  for (const auto& [key, set] : *this) weights.Set(key, set.Weight);
  return ZeroBasedWeightCalculationResults::ConvertToPercentages(weights);
}

MatchThreeElementPtr ElementGenerationRules::Choose(const GenerationDeltas* deltas) const {
  // Called very often, so this avoids creating maps of probabilities.
  thread_local std::vector<float> shares;
  // The vector outlives the call to reuse its memory, so the shares of the previous call must go
  // first.
  shares.clear();
  for (const auto& [key, set] : *this) {
    const float* delta = deltas && deltas->HasChanges() ? deltas->Adjustments.Find(key) : nullptr;
    shares.push_back(delta ? set.Weight + *delta : set.Weight);
  }
  ZeroBasedWeightCalculationResults::ConvertToPercentages(shares);
  Draw draw;
  const CellElementPtr* last = nullptr;
  // Both loops visit the options in the same order, so each share lines up with its option.
  auto share = shares.begin();
  for (const auto& [key, set] : *this) {
    // Set before the test, so the last option is chosen if rounding leaves the sum of all shares
    // just below the drawn number.
    last = &set.Example;
    if (draw.IsReachedBy(*share++)) break;
  }
  return last ? AsShared<MatchThreeElement>(*last) : nullptr;
}

MatchThreeElementPtr ElementGenerationRules::Choose(const Weights& percentages) const {
  Draw draw;
  const std::string* last = nullptr;
  for (const auto& [key, share] : percentages) {
    last = &key;
    if (draw.IsReachedBy(share)) break;
  }
  // A chosen key that isn't in these rules gives null.
  const GenerationSet* chosen = last ? Find(*last) : nullptr;
  return chosen ? AsShared<MatchThreeElement>(chosen->Example) : nullptr;
}

std::string ElementGenerationRules::GenRandomId() {
  // Pads to three hexadecimal digits, so 10 becomes "00a". Add draws again while the key is taken.
  return fmt::format("{:03x}", LevelSessionRandomManager::RandNumber(0, 0x1000));
}
