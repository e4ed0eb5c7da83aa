#pragma once

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

/// Preferred size of its object in a layout. Replaces the size preferred by its elements. Negative values
/// have no effect.
class LayoutSize : public Component {
 public:
  static constexpr const char* ClassName = "LayoutSize";
  float Width = -1, Height = -1;
  /// Excludes the object from the layout.
  bool IsIgnored = false;
  void Describe(Fields& fields) override;
};

/// Arranges the active children of its object in a row or column.
class Layout : public Component {
 public:
  float Spacing = 0;
  float Left = 0, Top = 0, Right = 0, Bottom = 0;
  /// `Along`: position of the children along the row if there is space left. `Across`: position of each child
  /// across it. 0 is left or top, 1 right or bottom.
  float Along = 0, Across = 0.5f;
  /// Children fill the available space across the row.
  bool StretchesAcross = false;
  /// The object's length adapts to its children.
  bool FitsContent = false;
  /// If the row is too long, it is scaled down as a whole.
  bool ShrinksToFit = false;

  /// Arranges immediately. Otherwise this happens before the frame is drawn.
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

/// Returns an object's preferred size: from its `LayoutSize`, its own layout or its elements, or else its
/// current size.
Vec2 PreferredSizeOf(const RectTransform& rect, float width = 0);
