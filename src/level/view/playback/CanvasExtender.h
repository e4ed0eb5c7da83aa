#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"

/// A canvas and its slot on the level's screen.
struct CanvasContainer {
  std::string HudType;
  Handle<RectTransform> Canvas;
  void Describe(Fields& fields);
};

/// An addition to a canvas: an object of the scene, or a template.
struct CanvasExtensionOption {
  /// Id of the level's setup; empty: all levels.
  std::string SessionType;
  std::string HudType;
  Handle<EngineObject> Instance;
  std::shared_ptr<ObjectTemplate> Prefab;
  void Describe(Fields& fields);
};

/// Adds objects to the canvases, depending on the kind of session. A setting of `LevelViewBuilder`.
class CanvasExtender : public Describable {
 public:
  void Describe(Fields& fields) override;
  void LoadCanvasesForLevel(const std::string& sessionId);
  /// Returns null if the slot has no canvas.
  RectTransform* GetCanvasForId(const std::string& hudId) const;
  const std::vector<Handle<RectTransform>>& GetExtensions() const { return _builtCanvasExtensions; }

  std::vector<CanvasContainer> CanvasContainers;
  std::vector<CanvasExtensionOption> CanvasExtensions;

 private:
  std::vector<Handle<RectTransform>> _builtCanvasExtensions;
};
