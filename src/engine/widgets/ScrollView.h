#pragma once

#include "engine/core/Handle.h"
#include "engine/core/Transform.h"
#include "engine/widgets/TouchReceiver.h"
#include "engine/widgets/UiElement.h"
#include "framework/core/Signal.h"

/// Shows a part of something larger and lets the finger move it. What is below its object is cut off at its
/// rectangle.
class ScrollView : public Component, public TouchReceiver {
 public:
  static constexpr const char* ClassName = "ScrollView";
  /// A child; it keeps its size and is moved.
  Handle<RectTransform> Content;
  bool IsVertical = true;
  bool IsHorizontal = false;

  /// Each part from 0, at the left and the bottom of the content, to 1. Content that fits reads as (0, 1).
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  void SetVerticalPosition(float position) { SetNormalizedPosition({NormalizedPosition().X, position}); }
  /// After every change of the position, whoever made it, and of the sizes that it follows from.
  Signal<Vec2> Changed;

  /// Rolls on by the notches of a mouse's wheel. False when there is nothing to see on that way.
  bool Turn(Vec2 notches);

  void OnPress(const UiTouch& touch) override;
  void OnDrag(const UiTouch& touch) override;
  void OnRelease(const UiTouch& touch, bool isClick) override;
  bool WantsDrag(Vec2 way) const override;
  void Describe(Fields& fields) override;

 protected:
  void OnLateFrame() override;
  void OnDisable() override;

 private:
  /// How far the content's lower left corner lies from the view's, and what of it is out of sight.
  Vec2 Offset() const;
  Vec2 Hidden() const;
  void MoveTo(Vec2 offset);
  void Tell();

  Vec2 _speed, _dragged;
  /// What is left of the wheel's way.
  Vec2 _toRoll;
  bool _isHeld = false;
  Vec2 _toldPosition{-1, -1}, _toldHidden{-1, -1};
};
