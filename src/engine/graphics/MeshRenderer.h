#pragma once

#include <memory>

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

/// Shows a mesh. In a template a sprite can stand for it: the mesh is then that sprite's quad, ready to be
/// combined with others.
class MeshRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "MeshRenderer";
  std::shared_ptr<::Sprite> Sprite;
  Color Tint;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  /// Null when it has neither a mesh nor a sprite.
  const std::shared_ptr<::Mesh>& Mesh();
  void SetMesh(std::shared_ptr<::Mesh> mesh) { _mesh = std::move(mesh); }

 private:
  std::shared_ptr<::Mesh> _mesh;
};
