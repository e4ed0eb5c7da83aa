#pragma once

#include <memory>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

/// Renders a sprite at its object's position.
class SpriteRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "SpriteRenderer";
  std::shared_ptr<::Sprite> Sprite;
  Color Tint;
  /// Multiplied by `Tint`. Set by effects.
  Color Accent;
  /// In world units. Zero: the sprite's own size. Sprites with a border keep their corners.
  Vec2 Size;
  bool IsFlippedX = false, IsFlippedY = false;
  /// Uses additive blending.
  bool IsLight = false;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  Rect LocalRect() const;
};
