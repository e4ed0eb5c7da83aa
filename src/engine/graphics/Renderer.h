#pragma once

#include "engine/core/EngineObject.h"
#include "engine/graphics/DrawList.h"

/// Base of components that draw in the world, such as sprites, skeletons and particles. While they are
/// active, `Graphics` calls `Draw` for each frame that has a camera.
class Renderer : public Component {
 public:
  void Describe(Fields& fields) override;

  const std::string& LayerName() const { return DrawList::LayerName(_place.Layer); }
  void SetLayerName(const std::string& name) { _place.Layer = DrawList::LayerByName(name); }
  int LayerOrder() const { return _place.Order; }
  void SetLayerOrder(int order) { _place.Order = order; }
  DrawPlace Place() const { return _place; }

  /// Adds triangles in world coordinates to the list.
  virtual void Draw(DrawList& list) = 0;

 protected:
  // Overrides must call these.
  void OnEnable() override;
  void OnDisable() override;

 private:
  DrawPlace _place;
};
