#pragma once

#include <memory>

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

/// Renders a mesh. Templates can set a sprite instead, which is converted to a mesh.
class MeshRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "MeshRenderer";
  std::shared_ptr<::Sprite> Sprite;
  Color Tint;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  /// Null without a mesh or sprite.
  const std::shared_ptr<::Mesh>& Mesh();
  void SetMesh(std::shared_ptr<::Mesh> mesh) { _mesh = std::move(mesh); }

 private:
  std::shared_ptr<::Mesh> _mesh;
};
