#pragma once

#include <optional>

#include "framework/content/LiveOpsEventIdentifier.h"
#include "liveops/events/LiveOpsPrompt.h"

/// Places for badges on the map.
struct BadgeLocation {
  static constexpr const char* TopLeft = "TopLeft";
  static constexpr const char* SubTopLeft = "SubTopLeft";
  static constexpr const char* BottomLeft = "BottomLeft";
  static constexpr const char* BottomRight = "BottomRight";
};

/// A badge on the map: a free booster or an event.
struct BadgeViewData {
  std::string Location;
  /// Unix milliseconds; 0: no countdown.
  int64_t TimeWhenRewardEnds = 0;
  LiveOpsPromptImage Image;
  /// Event whose message opens on a tap. Empty for a booster.
  std::optional<LiveOpsEventIdentifier> OpenKey;
  /// Empty for an event.
  std::string OptionalBooster;
};
