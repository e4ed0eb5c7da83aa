#pragma once

#include "engine/core/EngineObject.h"
#include "engine/graphics/DrawList.h"

/// Base of all visible world objects: sprites, skeletons, meshes, particles, trails. While it is active, the
/// graphics service calls Draw once a frame.
class Renderer : public Component {
 public:
  void Describe(Fields& fields) override;

  const std::string& LayerName() const { return DrawList::LayerName(_place.Layer); }
  void SetLayerName(const std::string& name) { _place.Layer = DrawList::LayerByName(name); }
  int LayerOrder() const { return _place.Order; }
  void SetLayerOrder(int order) { _place.Order = order; }
  DrawPlace Place() const { return _place; }

  /// Adds its triangles in world coordinates.
  virtual void Draw(DrawList& list) = 0;

 protected:
  // Overrides must call these.
  void OnEnable() override;
  void OnDisable() override;

 private:
  DrawPlace _place;
};
