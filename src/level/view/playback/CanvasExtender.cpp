/*
 * Picks the additions that fit the session, finds the canvas for each slot and collects their
 * rects for later use. Templates are built under the canvas, while scene objects are used
 * directly.
 */
#include "level/view/playback/CanvasExtender.h"

#include "engine/utilities/HelperEngine.h"

void CanvasContainer::Describe(Fields& fields) {
  fields("HudType", HudType);
  fields("Canvas", Canvas);
}

void CanvasExtensionOption::Describe(Fields& fields) {
  fields("SessionType", SessionType);
  fields("HudType", HudType);
  fields("Instance", Instance);
  fields("Prefab", Prefab);
}

void CanvasExtender::Describe(Fields& fields) {
  fields("CanvasContainers", CanvasContainers);
  fields("CanvasExtensions", CanvasExtensions);
}

RectTransform* CanvasExtender::GetCanvasForId(const std::string& hudId) const {
  for (const CanvasContainer& container : CanvasContainers) {
    // The first match wins if a slot is listed twice.
    if (container.HudType == hudId) return container.Canvas.Get();
  }
  return nullptr;
}

void CanvasExtender::LoadCanvasesForLevel(const std::string& sessionId) {
  for (const CanvasExtensionOption& option : CanvasExtensions) {
    if (!option.SessionType.empty() && option.SessionType != sessionId) continue;
    RectTransform* canvas = GetCanvasForId(option.HudType);
    if (!canvas) continue;
    // A template takes precedence over an instance if both are set. An instance is not attached to
    // the canvas here, but is still skipped if its slot has none.
    EngineObject* object = option.Prefab
                               ? &HelperEngine::MakeFromPrefab(*option.Prefab, &canvas->Object(), true)
                               : option.Instance.Get();
    if (object) _builtCanvasExtensions.push_back(&object->MakeRect());
  }
}
