#pragma once

#include "engine/core/Geometry.h"

/// Where the truck stands and drives on a world's map. Nodes are counted from 1, as in their world.
class ITruckPath {
 public:
  virtual ~ITruckPath() = default;
  virtual Vec2 GetLockPointForNode(int node) = 0;
  /// On the way to the node: 0 at the one before it, 1 on arrival.
  virtual Vec2 GetCurvePointForProgressToNode(int node, float progress) = 0;
};
