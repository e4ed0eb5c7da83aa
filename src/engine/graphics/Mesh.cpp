/*
 * Builds triangle lists in parts with one texture each. Both ways of adding geometry end in the
 * second `Append`, which extends the last part or opens a new one, so triangles keep the order in
 * which they were added.
 */
#include "engine/graphics/Mesh.h"

#include "engine/graphics/Sprite.h"

std::shared_ptr<Mesh> Mesh::FromSprite(const Sprite& sprite) {
  const float width = sprite.Width / Sprite::PixelsPerUnit, height = sprite.Height / Sprite::PixelsPerUnit;
  const float left = -width * sprite.PivotX, low = -height * sprite.PivotY;
  auto mesh = std::make_shared<Mesh>();
  mesh->Append(sprite.Page,
               {{left, low, sprite.U0, sprite.V1, {}},
                {left, low + height, sprite.U0, sprite.V0, {}},
                {left + width, low + height, sprite.U1, sprite.V0, {}},
                {left + width, low, sprite.U1, sprite.V1, {}}},
               {0, 1, 2, 0, 2, 3});
  return mesh;
}

void Mesh::Append(const Mesh& other, const Affine& place) {
  // Loops over a copy because `other` may be this mesh, and the inner `Append` changes `_parts`
  // meanwhile.
  for (const Part& part : std::vector<Part>(other._parts)) {
    std::vector<DrawVertex> moved = part.Vertices;
    for (DrawVertex& vertex : moved) {
      const Vec2 at = place.Apply({vertex.X, vertex.Y});
      vertex.X = at.X;
      vertex.Y = at.Y;
    }
    Append(part.Page, std::move(moved), part.Indices);
  }
}

void Mesh::Append(std::shared_ptr<Texture> page, std::vector<DrawVertex> vertices,
                  const std::vector<uint16_t>& indices) {
  // Indices have 16 bits, so a new part also starts when the sum would pass 65535 vertices.
  if (_parts.empty() || _parts.back().Page != page ||
      _parts.back().Vertices.size() + vertices.size() > 65535) {
    _parts.push_back({std::move(page), {}, {}});
  }
  Part& part = _parts.back();
  const size_t first = part.Vertices.size();
  part.Vertices.insert(part.Vertices.end(), vertices.begin(), vertices.end());
  // Incoming indices count from zero: behind 4 existing vertices, 0, 1, 2 become 4, 5, 6.
  for (const uint16_t index : indices) part.Indices.push_back(static_cast<uint16_t>(first + index));
}
