#pragma once

#include "engine/core/Component.h"
#include "engine/core/Transform.h"
#include "engine/graphics/DrawList.h"

/// Parameters for drawing an element. `List` takes the element's local coordinates.
struct UiPaint {
  DrawList& List;
  DrawPlace Place;
  /// Combined alpha of the groups above.
  float Alpha = 1;
  /// Screen pixels per unit.
  float PixelsPerUnit = 1;
};

/// Base of all visible elements on canvases. The elements of a canvas are drawn in tree order: later siblings
/// and children are on top. Receives touches by default.
class UiElement : public Component {
 public:
  ::Color Color;
  bool TakesTouches = true;

  virtual void Draw(const UiPaint& paint) = 0;
  virtual bool IsHit(Vec2 local) const { return GetRect()->LocalRect().Contains(local); }
  /// Returns the preferred size, or zero if there is none. width: maximum length of text lines; 0: unlimited.
  virtual Vec2 PreferredSize(float width) const { return {}; }

  void Describe(Fields& fields) override;

 protected:
  ::Color Tint(const UiPaint& paint) const { return Color.WithAlpha(Color.A * paint.Alpha); }
};

/// Fades the elements below its object, or lets touches pass through them.
class UiGroup : public Component {
 public:
  static constexpr const char* ClassName = "Group";
  float Alpha = 1;
  /// If false, touches pass through the elements of the group.
  bool TakesTouches = true;

  void Describe(Fields& fields) override;
};

/// An invisible element that takes touches anywhere on the screen, unless an element on top of it takes them.
class TouchBlocker : public UiElement {
 public:
  static constexpr const char* ClassName = "TouchBlocker";
  void Draw(const UiPaint& paint) override {}
  bool IsHit(Vec2 local) const override { return true; }
};
