#pragma once

#include "engine/core/EngineObject.h"
#include "engine/graphics/DrawList.h"

/// Base of everything that is seen in the world: sprites, skeletons, meshes, particles, trails. While it
/// runs, the graphics ask it once a frame to submit its triangles.
class Renderer : public Component {
 public:
  void Describe(Fields& fields) override;

  const std::string& LayerName() const { return DrawList::LayerName(_place.Layer); }
  void SetLayerName(const std::string& name) { _place.Layer = DrawList::LayerByName(name); }
  int LayerOrder() const { return _place.Order; }
  void SetLayerOrder(int order) { _place.Order = order; }
  DrawPlace Place() const { return _place; }

  /// Submit in world coordinates.
  virtual void Draw(DrawList& list) = 0;

 protected:
  // Overrides call these too.
  void OnEnable() override;
  void OnDisable() override;

 private:
  DrawPlace _place;
};
