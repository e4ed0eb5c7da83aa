#pragma once

#include "engine/core/Component.h"
#include "engine/core/Transform.h"
#include "engine/graphics/DrawList.h"

/// What an element needs to draw itself. The list's space is the element's own.
struct UiPaint {
  DrawList& List;
  DrawPlace Place;
  /// What the groups above leave of its alpha.
  float Alpha = 1;
  /// Pixels of the screen for a unit of the element's space.
  float PixelsPerUnit = 1;
};

/// Base of everything that is seen on a canvas. Drawn in the order of the tree: later siblings and children
/// cover what came before. Takes the touches that fall on it unless told otherwise.
class UiElement : public Component {
 public:
  ::Color Color;
  bool TakesTouches = true;

  virtual void Draw(const UiPaint& paint) = 0;
  virtual bool IsHit(Vec2 local) const { return GetRect()->LocalRect().Contains(local); }
  /// The size it would like, with lines no wider than `width` when that is above 0. Zero: no wish.
  virtual Vec2 PreferredSize(float width) const { return {}; }

  void Describe(Fields& fields) override;

 protected:
  ::Color Tint(const UiPaint& paint) const { return Color.WithAlpha(Color.A * paint.Alpha); }
};

/// Fades or switches off everything below its object at once.
class UiGroup : public Component {
 public:
  static constexpr const char* ClassName = "Group";
  float Alpha = 1;
  /// Off: what is below takes no touches, and what lies behind gets them.
  bool TakesTouches = true;

  void Describe(Fields& fields) override;
};

/// Takes every touch on the screen that no higher canvas wants, and shows nothing.
class TouchBlocker : public UiElement {
 public:
  static constexpr const char* ClassName = "TouchBlocker";
  void Draw(const UiPaint& paint) override {}
  bool IsHit(Vec2 local) const override { return true; }
};
