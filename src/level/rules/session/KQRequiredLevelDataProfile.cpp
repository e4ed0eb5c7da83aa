/*
 * Serializes the data that levels share and derives lookups from it: audio ids from the themes,
 * and element sets from customers by way of their presets.
 */
#include "level/rules/session/KQRequiredLevelDataProfile.h"

#include "framework/core/Log.h"

const Logger logger("KQRequiredLevelDataProfile");

void KQRequiredLevelDataProfile::Describe(Fields& fields) {
  RequiredLevelDataProfile::Describe(fields);
  fields("CharacterOptions", CharacterOptions);
  fields("CustomerPresets", CustomerPresets);
  fields("ScoreRules", ScoreRules);
  fields("ThemeIds", ThemeIds);
}

OrderedMap<std::string, std::string> KQRequiredLevelDataProfile::GetAudioDescriptionsById() const {
  OrderedMap<std::string, std::string> descriptions;
  for (const std::string& theme : ThemeIds) {
    // Add returns false for a key that exists, so this first id also guards the three below. A
    // theme "x" gives mus_saga_loop_x, amb_saga_rand_x, amb_saga_loop_x and mus_truck_loop_x; a
    // second "x" is logged and adds nothing.
    if (!descriptions.Add("mus_saga_loop_" + theme, "Game Music in the Map for " + theme)) {
      logger.Error("The theme \"{}\" is listed twice.", theme);
      continue;
    }
    descriptions.Add("amb_saga_rand_" + theme, "Ambiance Random SFX in the Map for " + theme);
    descriptions.Add("amb_saga_loop_" + theme, "Ambiance Music in the Map for " + theme);
    descriptions.Add("mus_truck_loop_" + theme, "Ice Cream Truck for Map " + theme);
  }
  return descriptions;
}

OrderedMap<std::string, std::string> KQRequiredLevelDataProfile::GetOrderNamesByCustomerName() const {
  OrderedMap<std::string, std::string> names;
  for (const auto& [customer, preset] : CustomerPresets.Customers) {
    // Customers without a preset are left out of the result.
    if (preset) names.Set(customer, preset->ElementName);
  }
  return names;
}

const ElementSet* KQRequiredLevelDataProfile::GetElementSetForCustomer(
    const std::string& customerName) const {
  const auto preset = CustomerPresets.GetCustomerByName(customerName);
  return preset ? ElementPresets.GetSetByName(preset->ElementName) : nullptr;
}
