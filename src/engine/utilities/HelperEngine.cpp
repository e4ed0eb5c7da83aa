/*
 * Helpers for creating and attaching objects, measuring signed angles and timing actions.
 * MakeFromPrefab instantiates a template and leaves the placement to ApplyChildToParent, with a
 * log line before and after if that is switched on.
 */
#include "engine/utilities/HelperEngine.h"

#include <chrono>

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectTemplate.h"
#include "framework/core/Log.h"
#include "framework/threading/ApplicationLifecycle.h"

namespace {

const Logger logger("HelperEngine");

Vec3 Cross(Vec3 a, Vec3 b) {
  return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
float Dot(Vec3 a, Vec3 b) {
  return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
}

}  // namespace

EngineObject& HelperEngine::MakeFromPrefab(const ObjectTemplate& prefab, EngineObject* parent,
                                           bool resetScale) {
  ReportTime("Will Instantiate " + prefab.Name());
  EngineObject& made = prefab.InstantiateInPlace(parent);
  ApplyChildToParent(made, parent, resetScale);
  ReportTime("Did Instantiate " + prefab.Name());
  return made;
}

void HelperEngine::ApplyChildToParent(EngineObject& child, EngineObject* parent, bool resetScale) {
  child.SetParent(parent);
  Transform& place = child.GetTransform();
  place.SetLocalPosition({});
  place.SetLocalRotation(0);
  if (resetScale) place.SetLocalScale(1);
  // Comes last, so that for a UI rectangle the anchored position decides where it ends up.
  if (RectTransform* rect = child.GetRect()) rect->SetAnchoredPosition({});
}

float HelperEngine::AngleSigned(Vec3 from, Vec3 to, Vec3 normal) {
  // The lengths of both directions cancel out, but the normal should have length 1. From X to Y
  // around Z, the cross product gives 1 and the dot product 0, hence 90 degrees; swapped, it is
  // -90.
  return std::atan2(Dot(normal, Cross(from, to)), Dot(from, to)) * 57.29578f;
}

void HelperEngine::Time(const std::function<void()>& action, const std::string& str) {
  logger.Info("Start Time: {0}", str);
  const auto start = std::chrono::steady_clock::now();
  // An empty action is skipped, but both log lines still appear.
  if (action) action();
  logger.Info("Elasped Time: {0}s",
              std::chrono::duration<float>(std::chrono::steady_clock::now() - start).count());
}

void HelperEngine::ReportTime(const std::string& step) {
  if (DebugLogInstantiations) logger.Trace("{0} {1}", step, ApplicationLifecycle::GetElapsed() / 1000.0);
}
