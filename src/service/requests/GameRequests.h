#pragma once

#include "service/OnlineRequests.h"

/// Stands in for the device's game services: achievements, and a leaderboard of the stars in players' stored
/// documents. Friends appear in it under their names, strangers under random ones.
class GameRequests {
 public:
  static void Add(OnlineRequests& requests);
  /// Call this when the player's results have changed.
  static void UpdateScore(OnlineDatabase& data, const std::string& account, const AnyValue::Map& document);
  /// Removes the account from the leaderboard until its game reports a score again.
  static void RemoveScore(OnlineDatabase& data, const std::string& account);
};
