/*
 * Holds the global data of the game and offers it through two accessor interfaces, one for audio
 * ids and one for customers, while element sets come from the base profile.
 */
#pragma once

#include <string>
#include <vector>

#include "framework/values/IAudioIdOptionsAccessor.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"
#include "level/match3/stages/CustomerPresetsProfile.h"
#include "level/rules/scoring/KQScoringRulesProfile.h"

/// Data shared by all levels of this game, from the global presets file.
class KQRequiredLevelDataProfile : public RequiredLevelDataProfile,
                                   public IAudioIdOptionsAccessor,
                                   public ICustomerPresetsAccessor {
 public:
  void Describe(Fields& fields) override;
  // Builds the whole map anew on each call and returns its keys, so callers in a loop should keep
  // the result.
  std::vector<std::string> GetAudioOptions() const override { return GetAudioDescriptionsById().Keys(); }
  OrderedMap<std::string, std::string> GetAudioDescriptionsById() const override;
  const CustomerPresetsProfile& GetCustomerPresets() const override { return CustomerPresets; }
  // This list is separate from the presets, so a name in it may have no preset;
  // GetElementSetForCustomer then returns null.
  const std::vector<std::string>& GetCustomerList() const override { return CharacterOptions; }

  OrderedMap<std::string, std::string> GetOrderNamesByCustomerName() const;
  const OrderedMap<std::string, ElementSet>& GetElementSetsByOrderName() const {
    return ElementPresets.GetPresets();
  }
  /// Returns null if the customer or its element set is unknown.
  const ElementSet* GetElementSetForCustomer(const std::string& customerName) const;

  std::vector<std::string> CharacterOptions;
  CustomerPresetsProfile CustomerPresets;
  KQScoringRulesProfile ScoreRules;
  // Each id becomes the ending of four audio ids, so it should be listed once.
  std::vector<std::string> ThemeIds;
};
