#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TouchReceiver.h"
#include "framework/core/Signal.h"

/// A single-line text input. Gets the keyboard focus when touched, and loses it with a touch elsewhere or the
/// return key.
class TextField : public Component, public TouchReceiver {
 public:
  static constexpr const char* ClassName = "TextField";
  Handle<Label> Shown;
  /// Shown while the field is empty.
  Handle<EngineObject> Hint;
  bool IsInteractable = true;
  /// Shows a dot in place of each letter.
  bool IsSecret = false;
  /// 0: unlimited.
  int MaxLetters = 0;
  /// Optional. Converts the text after each input, before it is cut to `MaxLetters`.
  std::function<std::string(const std::string&)> Filter;

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  bool IsEditing() const { return _isEditing; }
  void BeginEdit();
  void EndEdit();
  /// Handles typed text; "\b" deletes and "\n" ends the input. Ignores letters that the label can't show.
  void Type(std::string_view typed);

  Signal<const std::string&> Changed;
  Signal<const std::string&> Edited;
  /// The return key was pressed. Sent after `Edited`.
  Signal<> Confirmed;

  void OnRelease(const UiTouch& touch, bool isClick) override;
  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { Show(); }
  void OnDisable() override { EndEdit(); }

 private:
  void Show();
  std::string _text;
  bool _isEditing = false;
};
