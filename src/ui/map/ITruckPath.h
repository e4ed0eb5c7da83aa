#pragma once

#include "engine/core/Geometry.h"

/// Positions of the truck on a world's map. Nodes are numbered from 1.
class ITruckPath {
 public:
  virtual ~ITruckPath() = default;
  virtual Vec2 GetLockPointForNode(int node) = 0;
  /// Position on the way to the node. progress: 0 at the previous node, 1 at this one.
  virtual Vec2 GetCurvePointForProgressToNode(int node, float progress) = 0;
};
