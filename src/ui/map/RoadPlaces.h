#pragma once

#include <cstddef>
#include <optional>

/// Number of levels and gates, and of shops, for which a world's painting has space.
struct RoadPlaces {
  size_t Nodes = 0, Shops = 0;

  /// number: of a world in the main universe, starting at 1. Reads the shipped templates' texts; any thread.
  /// Returns nothing for a world without a painting, since the plain map has no limit.
  static std::optional<RoadPlaces> OfWorld(int number);
};
