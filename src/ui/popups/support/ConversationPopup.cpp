/*
 * Shows the conversation with support as one rich text and sends what the player types.
 * ShowLetters loads the whole conversation again at the start, after a successful send and when a
 * notification announces something new. The client answers through callbacks, which hold a Handle
 * and do nothing once the popup is gone.
 */
#include "ui/popups/support/ConversationPopup.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/SupportPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "sdk/support/SupportClient.h"
#include "services/adapters/ZRKHelpshift.h"

void ConversationPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Scroll", Scroll, FieldRule::Required);
  fields("Letters", Letters, FieldRule::Required);
  fields("Line", Line, FieldRule::Required);
  fields("SendButton", SendButton, FieldRule::Required);
}

void ConversationPopup::OnStart() {
  OnTap(SendButton, [this] { Send(); });
  Line->Confirmed.ListenForever([this] { SendButton->Invoke(); });
  Line->SetText("");
  Line->BeginEdit();
  // Stays visible until a load brings text, since ShowLetters leaves the label alone if the
  // conversation is empty.
  LocalizedRichUiText::Show(Letters, "SUPPORT_EMPTY");
  ShowLetters();
  auto& support = Services::Need<ZRKHelpshift>();
  _answers = support.NotificationListeners.Listen([this, &support] {
    // Skips updates that report nothing new. ShowLetters itself requests an update at its end, so
    // loading on every update could go round in circles.
    if (support.getNotificationCount() > 0) ShowLetters();
  });
}

void ConversationPopup::Send() {
  if (Line->Text().empty()) return Line->BeginEdit();
  if (!DeviceInfo::HasInternet()) {
    ProblemPopups::ShowNoInternetPopup();
    return;
  }
  // Off until the client answers, so that a second tap doesn't send the same text twice.
  SendButton->IsInteractable = false;
  Services::Need<ZRKHelpshift>().Client().Send(Line->Text(), [self = Handle(this)](bool isSent) {
    if (!self) return;
    self->SendButton->IsInteractable = true;
    if (!isSent) {
      ProblemPopups::ShowNoInternetPopup();
      // The typed text is kept, so the player can try again.
      return;
    }
    self->Line->SetText("");
    self->Line->BeginEdit();
    self->ShowLetters();
  });
}

void ConversationPopup::ShowLetters() {
  Services::Need<ZRKHelpshift>().Client().LoadConversation([self = Handle(this)](const auto& letters) {
    if (!self) return;
    std::string text;
    for (const SupportClient::Message& letter : letters) {
      if (!text.empty()) text += "\n\n";
      // Escaped before the colour tags are added, so markup typed in a letter appears as plain
      // text and can't disturb them.
      const std::string escaped = TextLayout::Escape(letter.Text);
      text += letter.IsFromTeam ? "<color=#C8497C>" + escaped + "</color>" : escaped;
    }
    if (!text.empty()) self->Letters->Text = text;
    self->StartRoutine(ScrollToEnd(self));
    Services::Need<ZRKHelpshift>().RequestNotificationUpdate();
  });
}

Routine ConversationPopup::ScrollToEnd(Handle<ConversationPopup> popup) {
  // Waits until the layout has applied the new text's height.
  co_await NextFrame();
  co_await NextFrame();
  popup->Scroll->SetVerticalPosition(0);
}

Popup* SupportPopups::OpenConversationPopup() {
  return Open<ConversationPopup>("ConversationPopup");
}
