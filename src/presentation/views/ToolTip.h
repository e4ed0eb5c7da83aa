#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

class ClickyButton;
class Label;

/// A small speech bubble that closes by itself.
class ToolTip : public Component {
 public:
  static constexpr const char* ClassName = "ToolTip";

  /// Also while it closes.
  bool IsOpen = false;
  Handle<::Animator> Animator;
  float DisplayTimeBeforeAutoDismiss = 3;
  Handle<Label> TextLabel;
  Handle<ClickyButton> CloseButton;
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
  void OnDisable() override { IsOpen = false; }

 private:
  void SetUp();
  Routine CloseAfter(float seconds);
  Routine HideAfter(float seconds);
  bool _hasBeenSetUp = false;
  Subscription _closing;
};
