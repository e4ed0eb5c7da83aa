#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

class ClickyButton;
class Label;

/// A small speech bubble that closes automatically. Stays within the screen while the explained element is
/// visible.
class ToolTip : public Component {
 public:
  static constexpr const char* ClassName = "ToolTip";

  /// Also true while it closes.
  bool IsOpen = false;
  Handle<::Animator> Animator;
  float DisplayTimeBeforeAutoDismiss = 3;
  Handle<Label> TextLabel;
  /// The bubble without its tail. The tail points at the explained element.
  Handle<RectTransform> Paper;
  Handle<ClickyButton> CloseButton;
  /// Space kept free at the top of the screen for other elements.
  float RoomAbove = 6;
  float ClosingAnimationTime = 0.1f;
  std::string DisplayAnimationName = "ANIM_ToolTipOpen", CloseAnimationName = "ANIM_ToolTip_Close";

  void Describe(Fields& fields) override;
  /// Opens the tooltip, or closes it if it is open.
  void DisplayTriggered(const std::string& text);
  void DisplayToolTip(const std::string& text);
  void Dismiss();
  /// Returns whether it was open.
  bool CloseIfAlreadyOpen();

 protected:
  void OnCreate() override;
  void OnLateFrame() override { ClampToScreen(); }
  void OnDisable() override { IsOpen = false; }

 private:
  void SetUp();
  void ClampToScreen();
  Routine CloseAfter(float seconds);
  Routine HideAfter(float seconds);
  /// Opened last. Only one tooltip is open at a time, since neighbours would cover each other.
  static inline Handle<ToolTip> _latest;
  bool _hasBeenSetUp = false;
  Vec2 _place, _paperPlace;
  Subscription _closing;
};
