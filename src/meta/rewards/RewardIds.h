#pragma once

/// Ids of rewards, except for boosters, mystery boxes and timed rewards.
struct RewardIds {
  static constexpr const char* Coin = "coin";
  /// Lives up to the maximum.
  static constexpr const char* LivesRegeneratable = "lives_regeneratable";
  /// Lives that may exceed the maximum. As a timed reward: unlimited lives.
  static constexpr const char* LivesUnrestricted = "lives_unrestricted";
  /// Only used as an icon for the cost of losing a level.
  static constexpr const char* LivesBroken = "lives_broken";
  static constexpr const char* DiamondFragment = "diamond_fragment";
};
