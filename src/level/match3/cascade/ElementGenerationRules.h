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

/// A generator's option: a prototype and its weight.
struct GenerationSet {
  /// Also copies the prototype.
  GenerationSet Copy() const { return {Example ? Example->Copy() : nullptr, Weight}; }

  CellElementPtr Example;
  float Weight = 0;
};

/// Options of a generator, by generation key. Plain copies share the prototypes; `Copy` copies them, too. If
/// any weight is below 1, all weights are raised by the same amount, so options with weight 0 can still be
/// chosen.
class ElementGenerationRules : public OrderedMap<std::string, GenerationSet> {
 public:
  using Profiles = OrderedMap<std::string, GenerationSetProfile>;

  /// Adds the option under a new random key.
  void Add(GenerationSet set);
  void AddProfile(const std::string& key, const GenerationSetProfile& profile, IElementCreator& creator);
  void Import(const Profiles& profiles, IElementCreator& creator);
  Profiles Export() const;
  ElementGenerationRules Copy() const;

  const GenerationSet* GetWithId(const std::string& id) const { return Find(id); }
  bool RemoveWithId(const std::string& id) { return Remove(id); }
  /// Returns an empty key if no prototype matches.
  std::string GetKeyForOption(const ElementOption& option) const;
  /// Returns these rules with the deltas added to the weights. Ignores unknown keys.
  ElementGenerationRules BuildWeights(const GenerationDeltas* deltas) const;
  ZeroBasedWeightCalculationResults CalculatePercentages() const;

  /// Returns a random prototype, using the weights and the deltas.
  MatchThreeElementPtr Choose(const GenerationDeltas* deltas = nullptr) const;
  /// Returns a random prototype, using the given probabilities.
  MatchThreeElementPtr Choose(const Weights& percentages) const;

 private:
  static std::string GenRandomId();
};
