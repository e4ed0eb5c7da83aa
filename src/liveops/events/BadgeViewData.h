#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/content/LiveOpsEventIdentifier.h"
#include "liveops/events/LiveOpsPrompt.h"

/// Places for badges on the map, from top to bottom. All are at the right edge of the screen, because shops
/// are at the left. The names stay, since published events contain them.
struct BadgeLocation {
  static constexpr const char* TopLeft = "TopLeft";
  static constexpr const char* SubTopLeft = "SubTopLeft";
  static constexpr const char* BottomLeft = "BottomLeft";
  static constexpr const char* BottomRight = "BottomRight";

  static std::vector<std::string> GetAllLocations() { return {TopLeft, SubTopLeft, BottomLeft, BottomRight}; }
};

/// A badge on the map: an unlimited booster or an event.
struct BadgeViewData {
  std::string Location;
  /// Unix milliseconds; 0: no countdown.
  int64_t TimeWhenRewardEnds = 0;
  LiveOpsPromptImage Image;
  /// Event whose message opens on a tap while the event is running. Empty for a booster.
  std::optional<LiveOpsEventIdentifier> OpenKey;
  /// Empty for an event.
  std::string OptionalBooster;
};
