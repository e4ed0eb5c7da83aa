#pragma once

#include <optional>

#include "framework/content/LiveOpsEventIdentifier.h"
#include "liveops/events/LiveOpsPrompt.h"

/// The places for badges on the map's screen.
struct BadgeLocation {
  static constexpr const char* TopLeft = "TopLeft";
  static constexpr const char* SubTopLeft = "SubTopLeft";
  static constexpr const char* BottomLeft = "BottomLeft";
  static constexpr const char* BottomRight = "BottomRight";
};

/// A badge beside the map: a booster that is free for a while, or an event that can be looked at.
struct BadgeViewData {
  std::string Location;
  /// In milliseconds since 1970; 0: there is no countdown.
  int64_t TimeWhenRewardEnds = 0;
  LiveOpsPromptImage Image;
  /// The event whose message a tap opens. None for a booster.
  std::optional<LiveOpsEventIdentifier> OpenKey;
  /// Empty for an event.
  std::string OptionalBooster;
};
