/*
 * Holds the remote switches and the level limit of the map. Both switches are off and no limit
 * applies until other values are read. The limit "main_3_12_1" makes `UniverseLimiter` end the
 * universe "main" at node 12 of world 3.
 */
#pragma once

#include <string>

#include "framework/content/LiveOpsVariableProfile.h"

/// Remote settings of the map.
class MapSettingsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "MapSettingsProfile";
  static constexpr const char* ContentVariableKey = "Map.Settings";

  /// Exported location of the last playable level. Empty: all.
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
