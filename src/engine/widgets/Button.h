#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/TouchReceiver.h"
#include "engine/widgets/UiImage.h"
#include "framework/core/Signal.h"

/// Common base of buttons and toggles: can be disabled, and shows when it is pressed.
class Pressable : public Component, public TouchReceiver {
 public:
  /// If false, touches are received but have no effect.
  bool IsInteractable = true;
  /// Sprites for the image on the same object while pressed and while not interactable. If null, the image
  /// doesn't change.
  std::shared_ptr<Sprite> PressedSprite, OffSprite;
  /// Scale while pressed.
  float PressedScale = 0.95f;

  bool CanPress() const { return IsInteractable && IsRunning(); }

  // Called for a tap, even if IsInteractable is false. Subclasses with additional behaviour override this and
  // `HandleSubmit`.
  virtual void HandleClick() = 0;
  /// Called for the return key, which activates the last touched element.
  virtual void HandleSubmit() = 0;

  void OnPress(const UiTouch& touch) override;
  void OnRelease(const UiTouch& touch, bool isClick) override;
  void Describe(Fields& fields) override;

 protected:
  void OnLateFrame() override { Show(); }
  void OnDisable() override;

 private:
  void Show();
  bool _isPressed = false;
  Vec3 _scale;
  bool _isScaled = false;
  std::shared_ptr<Sprite> _ownSprite, _shownSprite;
};

class Button : public Pressable {
 public:
  static constexpr const char* ClassName = "Button";
  Signal<> Clicked;

  /// Triggers a click by code, even if IsInteractable is false.
  void Invoke() { Clicked(); }
  void HandleClick() override;
  void HandleSubmit() override;
};

class Toggle : public Pressable {
 public:
  static constexpr const char* ClassName = "Toggle";
  /// `OnMark` is active while the toggle is on, `OffMark` while it is off.
  Handle<EngineObject> OnMark, OffMark;
  /// Sent on every change, including changes by code.
  Signal<bool> Changed;

  bool IsOn() const { return _isOn; }
  void SetOn(bool isOn);
  void HandleClick() override;
  void HandleSubmit() override;
  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { ShowMarks(); }

 private:
  void ShowMarks();
  bool _isOn = false;
};
