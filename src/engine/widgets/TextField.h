#pragma once

#include "engine/core/Handle.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TouchReceiver.h"
#include "framework/core/Signal.h"

/// One line that the player types. A touch gives it the keyboard, a touch elsewhere or return takes it away.
class TextField : public Component, public TouchReceiver {
 public:
  static constexpr const char* ClassName = "TextField";
  Handle<Label> Shown;
  /// Seen while the field is empty and not being edited.
  Handle<EngineObject> Hint;
  bool IsInteractable = true;
  /// 0: any length.
  int MaxLetters = 0;

  const std::string& Text() const { return _text; }
  void SetText(std::string text);
  bool IsEditing() const { return _isEditing; }
  void BeginEdit();
  void EndEdit();
  /// Letters from the keyboard; "\b" deletes and "\n" ends the edit.
  void Type(std::string_view typed);

  Signal<const std::string&> Changed;
  Signal<const std::string&> Edited;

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
