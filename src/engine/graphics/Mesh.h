#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/DrawList.h"

class Sprite;

/// A list of textured triangles, drawn in order.
class Mesh {
 public:
  struct Part {
    std::shared_ptr<Texture> Page;
    std::vector<DrawVertex> Vertices;
    std::vector<uint16_t> Indices;
  };

  /// Creates a quad with the sprite, in world units, with the pivot at the origin.
  static std::shared_ptr<Mesh> FromSprite(const Sprite& sprite);
  /// Appends a transformed copy of the other mesh.
  void Append(const Mesh& other, const Affine& place);
  void Append(std::shared_ptr<Texture> page, std::vector<DrawVertex> vertices,
              const std::vector<uint16_t>& indices);
  bool IsEmpty() const { return _parts.empty(); }
  const std::vector<Part>& Parts() const { return _parts; }

 private:
  std::vector<Part> _parts;
};
