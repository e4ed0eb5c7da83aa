/*
 * Declares the support conversation window. Both SendButton and a confirmed Line lead to Send, and
 * Letters holds the whole conversation as a single text.
 */
#pragma once

#include "engine/core/Routine.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"
#include "presentation/popups/Popup.h"

/// The player's conversation with support, and a text field for new messages.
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

  // Keeps the listener for new answers, which captures this and so must end with the popup.
  Subscription _answers;
};
