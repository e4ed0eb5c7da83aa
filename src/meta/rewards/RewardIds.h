#pragma once

/// The ids of rewards that are neither boosters, mystery boxes nor timed.
struct RewardIds {
  static constexpr const char* Coin = "coin";
  /// Up to the number that grows back by itself.
  static constexpr const char* LivesRegeneratable = "lives_regeneratable";
  /// May exceed that number; as a timed reward: lives without end.
  static constexpr const char* LivesUnrestricted = "lives_unrestricted";
  /// Only a picture: what a lost level costs.
  static constexpr const char* LivesBroken = "lives_broken";
  static constexpr const char* DiamondFragment = "diamond_fragment";
};
