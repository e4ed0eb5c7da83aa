/*
 * Turns typed bytes into the field's text and keeps the label and the hint in step with it. `Type`
 * edits a copy, which is filtered and cut before `SetText` stores it and reports a real change.
 * `BeginEdit` and `EndEdit` move the focus and switch the cursor mark.
 */
#include "engine/widgets/TextField.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Canvas.h"

namespace {

// In UTF-8, the bytes after the first of a letter have the form 10xxxxxx. "é" is C3 A9: only A9
// matches, so `LengthOf` counts one letter, and deleting removes both bytes.
bool IsFollower(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

int LengthOf(const std::string& text) {
  return static_cast<int>(
      std::count_if(text.begin(), text.end(), [](char byte) { return !IsFollower(byte); }));
}

}  // namespace

void TextField::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  Show();
  Changed(_text);
}

void TextField::BeginEdit() {
  if (!IsInteractable || _isEditing) return;
  if (auto* ui = GetEngine().GetService<UserInterface>()) ui->SetFocus(this);
  _isEditing = true;
  Show();
}

void TextField::EndEdit() {
  if (!_isEditing) return;
  // Cleared first, so that a nested call during the focus change or from a listener of `Edited`
  // returns at once.
  _isEditing = false;
  auto* ui = GetEngine().GetService<UserInterface>();
  if (ui && ui->Focus() == this) ui->SetFocus(nullptr);
  Show();
  Edited(_text);
}

void TextField::Type(std::string_view typed) {
  std::string text = _text;
  bool hasEnded = false;
  for (const char byte : typed) {
    if (byte == '\n') {
      hasEnded = true;
      break;
    }
    if (byte == '\b') {
      while (!text.empty() && IsFollower(text.back())) text.pop_back();
      if (!text.empty()) text.pop_back();
    } else if (IsFollower(byte) || static_cast<unsigned char>(byte) >= ' ') {
      text += byte;
    }
  }
  if (Shown && Shown->Style.Font) text = TextLayout::Printable(text, *Shown->Style.Font);
  if (Filter) text = Filter(text);
  while (MaxLetters > 0 && LengthOf(text) > MaxLetters) {
    while (IsFollower(text.back())) text.pop_back();
    text.pop_back();
  }
  // Listeners of `Changed` and `Edited` may destroy this field. The handle shows whether it still
  // exists before its members are used again.
  const Handle<TextField> self = this;
  SetText(std::move(text));
  if (!hasEnded || !self) return;
  EndEdit();
  if (self) Confirmed();
}

void TextField::OnRelease(const UiTouch&, bool isClick) {
  if (isClick) BeginEdit();
}

void TextField::Show() {
  std::string shown = TextLayout::Escape(_text);
  if (IsSecret) {
    shown.clear();
    for (int i = 0; i < LengthOf(_text); ++i) shown += "•";
  }
  if (Shown) Shown->Text = shown + (_isEditing ? "|" : "");
  if (Hint) Hint->SetActive(_text.empty());
}

void TextField::Describe(Fields& fields) {
  fields("Label", Shown);
  fields("Hint", Hint);
  fields("IsInteractable", IsInteractable);
  fields("IsSecret", IsSecret);
  fields("MaxLetters", MaxLetters);
  fields("Text", _text);
}
