#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextLayout.h"

/// Shows a text in the world, such as the score above a piece. Use labels for text on canvases.
class TextRenderer : public Renderer {
 public:
  static constexpr const char* ClassName = "TextRenderer";
  /// Supports markup; see `TextLayout`.
  std::string Text;
  /// Lengths are in design pixels.
  TextStyle Style;
  /// Size of the text box around the object's position, in design pixels.
  Vec2 Box{400, 100};
  Color Tint;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  TextLayout& Layout() { return _layout; }

 private:
  TextLayout _layout;
};
