#pragma once

#include <cstddef>
#include <optional>

/// Number of places on a world's painted map: Nodes for levels and gates, Shops for shops.
struct RoadPlaces {
  size_t Nodes = 0, Shops = 0;

  /// Returns nothing for a world without a painted map, since the plain map has no limit. number: a world of
  /// the main universe, starting at 1. Can be called on any thread.
  static std::optional<RoadPlaces> OfWorld(int number);
};
