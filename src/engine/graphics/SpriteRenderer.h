#pragma once

#include <memory>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

/// Shows a sprite at its object's place.
class SpriteRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "SpriteRenderer";
  std::shared_ptr<::Sprite> Sprite;
  Color Tint;
  /// A second colour over the first: the one that effects give to all their parts.
  Color Accent;
  /// In world units. Zero: the sprite's own size. Otherwise a sprite with a border keeps its corners.
  Vec2 Size;
  bool IsFlippedX = false, IsFlippedY = false;
  /// Brightens what lies below.
  bool IsLight = false;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  /// In the object's own space.
  Rect LocalRect() const;
};
