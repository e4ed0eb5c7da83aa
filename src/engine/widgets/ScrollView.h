#pragma once

#include "engine/core/Handle.h"
#include "engine/core/Transform.h"
#include "engine/widgets/TouchReceiver.h"
#include "engine/widgets/UiElement.h"
#include "framework/core/Signal.h"

/// Shows a part of its content, which can be scrolled by touch anywhere in its rectangle. Clips everything
/// below its object to that rectangle.
class ScrollView : public UiElement, public TouchReceiver {
 public:
  static constexpr const char* ClassName = "ScrollView";
  /// The scrolled rectangle, a descendant of this object.
  Handle<RectTransform> Content;
  bool IsVertical = true;
  bool IsHorizontal = false;

  /// From 0 (left and bottom of the content) to 1. If the content fits, this is (0, 1).
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  void SetVerticalPosition(float position) { SetNormalizedPosition({NormalizedPosition().X, position}); }
  /// Sent after each change of the position or of the sizes that it depends on.
  Signal<Vec2> Changed;

  /// Scrolls by notches of the mouse wheel. Returns false if the content fits in this direction or is being
  /// dragged.
  bool Turn(Vec2 notches);

  void Draw(const UiPaint&) override {}
  void OnPress(const UiTouch& touch) override;
  void OnDrag(const UiTouch& touch) override;
  void OnRelease(const UiTouch& touch, bool isClick) override;
  bool WantsDrag(Vec2 way) const override;
  void Describe(Fields& fields) override;

 protected:
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  /// `Offset`: position of the content's lower left corner relative to that of the view. `Hidden`: size of
  /// the content that exceeds the view.
  Vec2 Offset() const;
  Vec2 Hidden() const;
  void MoveTo(Vec2 offset);
  void Tell();

  Vec2 _speed, _dragged;
  /// Distance still to scroll after a turn of the wheel.
  Vec2 _toRoll;
  bool _isHeld = false;
  Vec2 _reportedPosition{-1, -1}, _reportedHidden{-1, -1};
};
