#pragma once

#include <functional>
#include <string>

#include "engine/core/Geometry.h"

class EngineObject;
class ObjectTemplate;

/// Common operations on engine objects.
class HelperEngine {
 public:
  /// If set, `MakeFromPrefab` logs when it starts and ends.
  static inline bool DebugLogInstantiations = false;

  /// Creates an object at local position 0 (anchored position 0), without rotation. Keeps the template's
  /// scale unless resetScale is set.
  static EngineObject& MakeFromPrefab(const ObjectTemplate& prefab, EngineObject* parent, bool resetScale);
  /// Makes the object a child of the parent, at local position 0 (anchored position 0) and without rotation.
  static void ApplyChildToParent(EngineObject& child, EngineObject* parent, bool resetScale);
  /// Angle in degrees from one direction to the other, around the normal.
  static float AngleSigned(Vec3 from, Vec3 to, Vec3 normal);
  /// Runs the action and logs its duration.
  static void Time(const std::function<void()>& action, const std::string& str);
  static void ReportTime(const std::string& step);
};
