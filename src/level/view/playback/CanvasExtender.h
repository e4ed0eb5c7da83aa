#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"

/// The canvas that fills a named slot of the level's screen.
struct CanvasContainer {
  std::string HudType;
  Handle<RectTransform> Canvas;
  void Describe(Fields& fields);
};

/// Something extra on a canvas: an object of the scene, or one made from a template.
struct CanvasExtensionOption {
  /// The kind of session it is for; empty for all.
  std::string SessionType;
  std::string HudType;
  Handle<EngineObject> Instance;
  std::shared_ptr<ObjectTemplate> Prefab;
  void Describe(Fields& fields);
};

/// Builds what a kind of session has on the canvases beyond what all have. A setting of the level scene's
/// builder.
class CanvasExtender : public Describable {
 public:
  void Describe(Fields& fields) override;
  void LoadCanvasesForLevel(const std::string& sessionId);
  /// Null when no canvas fills that slot.
  RectTransform* GetCanvasForId(const std::string& hudId) const;
  const std::vector<Handle<RectTransform>>& GetExtensions() const { return _builtCanvasExtensions; }

  std::vector<CanvasContainer> CanvasContainers;
  std::vector<CanvasExtensionOption> CanvasExtensions;

 private:
  std::vector<Handle<RectTransform>> _builtCanvasExtensions;
};
