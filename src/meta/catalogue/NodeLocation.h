#pragma once

#include <functional>
#include <string>

#include "framework/core/Fields.h"

class NodeProfile;

/// Address of a node on the map. Identifies the node in stored data.
struct NodeLocation {
  std::string Universe;
  int World = 0;
  /// Empty for the main path, "shop" for shops.
  std::string Path;
  /// Position on its path, starting at 1.
  int Node = 0;

  NodeLocation() = default;
  NodeLocation(std::string universe, int world, std::string path, int node)
      : Universe(std::move(universe)), World(world), Path(std::move(path)), Node(node) {}
  /// Empty location for null.
  explicit NodeLocation(const NodeProfile* node);
  /// Parses the result of `Export`. A wrong number of parts results in an empty location. Throws if a number
  /// is invalid.
  explicit NodeLocation(const std::string& exported);

  /// For example "main_3_12" or "main_2_shop_1".
  std::string Export() const;
  void Describe(Fields& fields);
  bool operator==(const NodeLocation&) const = default;
  /// Compares the universe, world, path and node, in this order. Returns a negative value, 0 or a positive
  /// value. Ignores case. The main path comes before others.
  int CompareTo(const NodeLocation& other) const;
};

/// Address of a level within a node.
struct LevelLocation {
  ::NodeLocation NodeLocation;
  /// Starts at 1; 0 if unknown.
  int LocationIndexInNode = 0;

  LevelLocation() = default;
  LevelLocation(::NodeLocation node, int index) : NodeLocation(std::move(node)), LocationIndexInNode(index) {}
  LevelLocation(const NodeProfile* node, int index) : NodeLocation(node), LocationIndexInNode(index) {}
  LevelLocation(const NodeProfile* node, const std::string& uniqueId);
  /// Parses the result of `Export`.
  explicit LevelLocation(const std::string& exported);

  /// For example "main_3_12_1".
  std::string Export() const;
  bool operator==(const LevelLocation&) const = default;
};

template <>
struct std::hash<NodeLocation> {
  size_t operator()(const NodeLocation& location) const {
    return std::hash<std::string>()(location.Universe + std::to_string(location.World) + location.Path +
                                    std::to_string(location.Node));
  }
};
template <>
struct std::hash<LevelLocation> {
  size_t operator()(const LevelLocation& location) const {
    return std::hash<NodeLocation>()(location.NodeLocation) * 31 + location.LocationIndexInNode;
  }
};
