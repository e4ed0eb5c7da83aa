#pragma once

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

/// What its object wants to measure in a layout, in place of what its elements want; below 0: no word on it.
class LayoutSize : public Component {
 public:
  static constexpr const char* ClassName = "LayoutSize";
  float Width = -1, Height = -1;
  /// The layout leaves the object alone.
  bool IsIgnored = false;
  void Describe(Fields& fields) override;
};

/// Places the active children of its object one after the other.
class Layout : public Component {
 public:
  float Spacing = 0;
  float Left = 0, Top = 0, Right = 0, Bottom = 0;
  /// Where the row stands in its object when there is room, and each child in the row's breadth: 0 at the
  /// left or top, 1 at the other end.
  float Along = 0, Across = 0.5f;
  /// Children become as broad as the object allows.
  bool StretchesAcross = false;
  /// The object takes the size that its children need, along the row.
  bool FitsContent = false;
  /// A row that is too long for its object is drawn smaller as a whole.
  bool ShrinksToFit = false;

  /// At once; otherwise it happens before the frame is drawn.
  void Arrange();
  Vec2 PreferredSize(float width) const;
  void Describe(Fields& fields) override;

 protected:
  explicit Layout(bool isVertical) : _isVertical(isVertical) {}
  void OnLateFrame() override;

 private:
  std::vector<RectTransform*> Items() const;
  bool _isVertical;
};

class VerticalLayout : public Layout {
 public:
  static constexpr const char* ClassName = "VerticalLayout";
  VerticalLayout() : Layout(true) {}
};

class HorizontalLayout : public Layout {
 public:
  static constexpr const char* ClassName = "HorizontalLayout";
  HorizontalLayout() : Layout(false) {}
};

/// What an object wants to measure: by its `LayoutSize`, its own layout or its elements; else what it
/// measures.
Vec2 PreferredSizeOf(const RectTransform& rect, float width = 0);
