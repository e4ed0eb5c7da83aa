#pragma once

#include <cstddef>
#include <optional>

/// The number of levels and gates, and of shops, that the painting of a world has room for.
struct RoadPlaces {
  size_t Nodes = 0, Shops = 0;

  /// Of the main universe's world with this number, from 1. Counted in the texts of the shipped templates,
  /// so any thread may ask. None for a world without a painting: the plain map has room for all.
  static std::optional<RoadPlaces> OfWorld(int number);
};
