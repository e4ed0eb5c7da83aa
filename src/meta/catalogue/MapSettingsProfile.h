#pragma once

#include <string>

#include "framework/content/LiveOpsVariableProfile.h"

/// The map's remotely set switches.
class MapSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "MapSettingsProfile";
  static constexpr const char* ContentVariableKey = "Map.Settings";

  /// The last level that can be played, as an exported location; empty for all.
  std::string MaxLevelId;
  bool IceCreamShopsAreActive = false;
  bool HardLevelIndicatorsAreActive = false;

  MapSettingsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override {
    LiveOpsVariableProfile::Describe(fields);
    fields("MaxLevelId", MaxLevelId);
    fields("IceCreamShopsAreActive", IceCreamShopsAreActive);
    fields("HardLevelIndicatorsAreActive", HardLevelIndicatorsAreActive);
  }
};
