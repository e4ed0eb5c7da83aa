#pragma once

#include <functional>
#include <string>

#include "framework/core/Fields.h"

class NodeProfile;

/// The address of a node on the map: in everything that is kept or sent, nodes are named by it. A value.
struct NodeLocation {
  std::string Universe;
  int World = 0;
  /// Empty for the main path, "shop" for the shops beside it.
  std::string Path;
  /// Counted from 1 on its path.
  int Node = 0;

  NodeLocation() = default;
  NodeLocation(std::string universe, int world, std::string path, int node)
      : Universe(std::move(universe)), World(world), Path(std::move(path)), Node(node) {}
  /// Empty for null.
  explicit NodeLocation(const NodeProfile* node);
  /// From what `Export` wrote. Any other number of parts gives the empty location; throws when a number is
  /// none.
  explicit NodeLocation(const std::string& exported);

  /// As "main_3_12" or "main_2_shop_1".
  std::string Export() const;
  void Describe(Fields& fields);
  bool operator==(const NodeLocation&) const = default;
  /// Below 0, 0 or above 0, in the order in which the player meets the nodes; ignores case. The main path
  /// comes before the others.
  int CompareTo(const NodeLocation& other) const;
};

/// The address of one level inside a node. A value.
struct LevelLocation {
  ::NodeLocation NodeLocation;
  /// Counted from 1; 0 for a level that isn't in the node.
  int LocationIndexInNode = 0;

  LevelLocation() = default;
  LevelLocation(::NodeLocation node, int index) : NodeLocation(std::move(node)), LocationIndexInNode(index) {}
  LevelLocation(const NodeProfile* node, int index) : NodeLocation(node), LocationIndexInNode(index) {}
  LevelLocation(const NodeProfile* node, const std::string& uniqueId);
  /// From what `Export` wrote.
  explicit LevelLocation(const std::string& exported);

  /// As "main_3_12_1".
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
