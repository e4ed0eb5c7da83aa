#pragma once

#include <functional>
#include <string>

#include "engine/core/Geometry.h"

class EngineObject;
class ObjectTemplate;

/// Small operations on engine objects that many views share.
class HelperEngine {
 public:
  /// Logs each making of an object with the time since launch.
  static inline bool DebugLogInstantiations = false;

  /// A new object at its parent's origin. It keeps the template's scale unless that is reset.
  static EngineObject& MakeFromPrefab(const ObjectTemplate& prefab, EngineObject* parent, bool resetScale);
  /// Moves the child to the parent's origin.
  static void ApplyChildToParent(EngineObject& child, EngineObject* parent, bool resetScale);
  /// Degrees from one direction to the other, around the normal.
  static float AngleSigned(Vec3 from, Vec3 to, Vec3 normal);
  /// Logs how long the action takes.
  static void Time(const std::function<void()>& action, const std::string& str);
  static void ReportTime(const std::string& step);
};
