#pragma once

#include "engine/core/Routine.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"

/// What the player and the team have written to one another, and a line for more.
class ConversationPopup : public Popup {
 public:
  static constexpr const char* ClassName = "ConversationPopup";
  Handle<ScrollView> Scroll;
  Handle<Label> Letters;
  Handle<TextField> Line;
  Handle<Button> SendButton;

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void Send();
  void ShowLetters();
  static Routine ScrollToEnd(Handle<ConversationPopup> popup);

  Subscription _answers;
};
