#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

class ClickyButton;
class Label;

/// A small speech bubble that closes by itself. It stays on the screen, whatever it belongs to.
class ToolTip : public Component {
 public:
  static constexpr const char* ClassName = "ToolTip";

  /// Also while it closes.
  bool IsOpen = false;
  Handle<::Animator> Animator;
  float DisplayTimeBeforeAutoDismiss = 3;
  Handle<Label> TextLabel;
  /// All but the tail, which points at what is explained.
  Handle<RectTransform> Paper;
  Handle<ClickyButton> CloseButton;
  /// What stays free at the top of the screen, where others may stand before it.
  float RoomAbove = 6;
  float ClosingAnimationTime = 0.1f;
  std::string DisplayAnimationName = "ANIM_ToolTipOpen", CloseAnimationName = "ANIM_ToolTip_Close";

  void Describe(Fields& fields) override;
  /// Opens it, or closes it when it is open.
  void DisplayTriggered(const std::string& text);
  void DisplayToolTip(const std::string& text);
  void Dismiss();
  /// Whether it was open.
  bool CloseIfAlreadyOpen();

 protected:
  void OnCreate() override;
  void OnLateFrame() override { StayOnScreen(); }
  void OnDisable() override { IsOpen = false; }

 private:
  void SetUp();
  void StayOnScreen();
  Routine CloseAfter(float seconds);
  Routine HideAfter(float seconds);
  bool _hasBeenSetUp = false;
  Vec2 _place, _paperPlace;
  Subscription _closing;
};
