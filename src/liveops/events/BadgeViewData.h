#pragma once

#include <cstdint>
#include <string>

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
  /// Empty for an event.
  std::string OptionalBooster;
  /// The event whose message a tap opens.
  std::string OpenKey;
  /// A sprite, or a file when it was downloaded.
  std::string Image;
  bool IsDownloadedImage = false;
  /// In milliseconds since 1970; 0: there is no countdown.
  int64_t TimeWhenRewardEnds = 0;
};
