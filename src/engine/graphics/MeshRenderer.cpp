/*
 * Draws a mesh in its object's space, building it from `Sprite` on first use if none was set.
 * `Draw` calls `Mesh()` first, so `_mesh` is filled before its parts are read.
 */
#include "engine/graphics/MeshRenderer.h"

void MeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("Sprite", Sprite);
  fields("Tint", Tint);
}

const std::shared_ptr<::Mesh>& MeshRenderer::Mesh() {
  if (!_mesh && Sprite) _mesh = ::Mesh::FromSprite(*Sprite);
  return _mesh;
}

void MeshRenderer::Draw(DrawList& list) {
  if (!Mesh()) return;
  const Affine outer = list.Space();
  list.SetSpace(outer * GetTransform().ToWorld());
  for (const ::Mesh::Part& part : _mesh->Parts()) {
    // The default colour needs no copy. Other tints multiply copied vertices, because the mesh may
    // be shared.
    if (Tint == Color{}) {
      list.Add(Place(), part.Page.get(), part.Vertices, part.Indices);
    } else {
      std::vector<DrawVertex> tinted = part.Vertices;
      for (DrawVertex& vertex : tinted) vertex.Tint = vertex.Tint * Tint;
      list.Add(Place(), part.Page.get(), tinted, part.Indices);
    }
  }
  list.SetSpace(outer);
}
