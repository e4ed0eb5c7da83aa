#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextLayout.h"

/// Shows a text in the world, such as the points that fly off a piece. On canvases use labels.
class TextRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "TextRenderer";
  /// May contain markup; see `TextLayout`.
  std::string Text;
  /// Sizes are design pixels.
  TextStyle Style;
  /// The box in design pixels around the object's place that the text stands in.
  Vec2 Box{400, 100};
  Color Tint;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  TextLayout& Layout() { return _layout; }

 private:
  TextLayout _layout;
};
