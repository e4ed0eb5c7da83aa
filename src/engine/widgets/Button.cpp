/*
 * Turns touches and the return key into clicks, toggle changes and a pressed look. The touch
 * handlers only set a flag, and Show brings scale and sprite in line with it. It also runs in each
 * late frame, so a changed IsInteractable becomes visible without a touch.
 */
#include "engine/widgets/Button.h"

#include "engine/core/EngineObject.h"
#include "engine/resources/ObjectLink.h"

void Pressable::OnPress(const UiTouch&) {
  _isPressed = CanPress();
  Show();
}

void Pressable::OnRelease(const UiTouch&, bool isClick) {
  _isPressed = false;
  Show();
  if (isClick) HandleClick();
}

void Pressable::OnDisable() {
  _isPressed = false;
  Show();
}

void Pressable::Show() {
  if (_isPressed != _isScaled) {
    // The scale is read at the moment of pressing, so that release restores it exactly: 2 becomes
    // 1.9 with the default PressedScale, then 2 again.
    if (_isPressed) _scale = GetTransform().LocalScale();
    GetTransform().SetLocalScale(_isPressed ? _scale * PressedScale : _scale);
    _isScaled = _isPressed;
  }
  auto* image = GetComponent<UiImage>();
  if (!image || (!PressedSprite && !OffSprite)) return;
  // The image may have been changed elsewhere in the meantime.
  if (!_shownSprite || image->Sprite != _shownSprite) _ownSprite = image->Sprite;
  const std::shared_ptr<Sprite>& wanted = !IsInteractable ? OffSprite : _isPressed ? PressedSprite : nullptr;
  _shownSprite = wanted;
  image->Sprite = wanted ? wanted : _ownSprite;
}

void Pressable::Describe(Fields& fields) {
  fields("IsInteractable", IsInteractable);
  fields("PressedSprite", PressedSprite);
  fields("OffSprite", OffSprite);
  fields("PressedScale", PressedScale);
}

void Button::HandleClick() {
  if (CanPress()) Clicked();
}

void Button::HandleSubmit() {
  if (CanPress()) Clicked();
}

void Toggle::SetOn(bool isOn) {
  // Without this check, a handler of Changed that sets the same value again would recurse.
  if (_isOn == isOn) return;
  _isOn = isOn;
  // The marks are switched first, so handlers of Changed already see the new state.
  ShowMarks();
  Changed(isOn);
}

void Toggle::HandleClick() {
  if (CanPress()) SetOn(!_isOn);
}

void Toggle::HandleSubmit() {
  if (CanPress()) SetOn(!_isOn);
}

void Toggle::ShowMarks() {
  if (OnMark) OnMark->SetActive(_isOn);
  if (OffMark) OffMark->SetActive(!_isOn);
}

void Toggle::Describe(Fields& fields) {
  Pressable::Describe(fields);
  fields("IsOn", _isOn);
  fields("OnMark", OnMark);
  fields("OffMark", OffMark);
}
