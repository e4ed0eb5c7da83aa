#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/TouchReceiver.h"
#include "engine/widgets/UiImage.h"
#include "framework/core/Signal.h"

/// What buttons and toggles share: they can be off, and show that they are held down.
class Pressable : public Component, public TouchReceiver {
 public:
  /// Off: keeps its touches to itself but does nothing.
  bool IsInteractable = true;
  /// Shown by the image of the same object in place of its own sprite; none: the image stays.
  std::shared_ptr<Sprite> PressedSprite, OffSprite;
  /// The size while it is held down.
  float PressedScale = 0.95f;

  bool CanPress() const { return IsInteractable && IsRunning(); }

  // Subclasses with more to do override these. They are called whether it can be pressed or not.
  /// By a finger.
  virtual void HandleClick() = 0;
  /// By the return key, which goes to what was touched last.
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

  /// Clicks from code, whether interactable or not.
  void Invoke() { Clicked(); }
  void HandleClick() override;
  void HandleSubmit() override;
};

class Toggle : public Pressable {
 public:
  static constexpr const char* ClassName = "Toggle";
  /// Shown while it is on, and while it is off.
  Handle<EngineObject> OnMark, OffMark;
  /// On every change, also by code.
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
