#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/values/NormalWeightCalculationResults.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/match3/cascade/GenerationInformation.h"

class IElementCreator;

class GenerationSetProfile : public Describable {
 public:
  void Describe(Fields& fields) override;

  std::shared_ptr<CellElementProfile> Profile;
  float Weight = 0;
};

/// One option of a generator: the element to copy, and how often.
struct GenerationSet {
  /// With a copy of the example.
  GenerationSet Copy() const { return {Example ? Example->Copy() : nullptr, Weight}; }

  CellElementPtr Example;
  float Weight = 0;
};

/// What a generator chooses from, by generation key. A plain copy shares the examples. The weights count from
/// 0: options that all weigh 0 come equally often.
class ElementGenerationRules : public OrderedMap<std::string, GenerationSet> {
 public:
  using Profiles = OrderedMap<std::string, GenerationSetProfile>;

  /// Under a new key.
  void Add(GenerationSet set);
  void AddProfile(const std::string& key, const GenerationSetProfile& profile, IElementCreator& creator);
  void Import(const Profiles& profiles, IElementCreator& creator);
  Profiles Export() const;
  ElementGenerationRules Copy() const;

  const GenerationSet* GetWithId(const std::string& id) const { return Find(id); }
  bool RemoveWithId(const std::string& id) { return Remove(id); }
  /// Empty when no example is such an element.
  std::string GetKeyForOption(const ElementOption& option) const;
  /// These rules with the sums added to the weights; sums for unknown keys don't count.
  ElementGenerationRules BuildWeights(const GenerationDeltas* deltas) const;
  ZeroBasedWeightCalculationResults CalculatePercentages() const;

  /// One example by chance, by the weights and what is added to them.
  MatchThreeElementPtr Choose(const GenerationDeltas* deltas = nullptr) const;
  /// One example by chance, by the given shares.
  MatchThreeElementPtr Choose(const Weights& percentages) const;

 private:
  static std::string GenRandomId();
};
