#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/DrawList.h"

class Sprite;

/// A fixed set of textured triangles, drawn in the order in which they were added.
class Mesh {
 public:
  struct Part {
    std::shared_ptr<Texture> Page;
    std::vector<DrawVertex> Vertices;
    std::vector<uint16_t> Indices;
  };

  /// One quad with the sprite, its pivot at the origin, in world units.
  static std::shared_ptr<Mesh> FromSprite(const Sprite& sprite);
  /// Adds a copy of the other mesh, moved.
  void Append(const Mesh& other, const Affine& place);
  void Append(std::shared_ptr<Texture> page, std::vector<DrawVertex> vertices,
              const std::vector<uint16_t>& indices);
  bool IsEmpty() const { return _parts.empty(); }
  const std::vector<Part>& Parts() const { return _parts; }

 private:
  std::vector<Part> _parts;
};
