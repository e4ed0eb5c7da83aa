/*
 * Runs the shared support action when the player taps Submit, then closes. Opening returns null
 * while that action is unset, so callers must expect no popup.
 */
#include "ui/popups/rating/SendToCSPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/popups/QuestionPopups.h"

void SendToCSPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Submit", Submit, FieldRule::Required);
}

void SendToCSPopup::OnStart() {
  OnAnswer(Submit, [this] {
    SafeInvoke(OpenFeedbackConversation);
    Close();
  });
}

Popup* QuestionPopups::OpenSendToCSPopup() {
  return SendToCSPopup::OpenFeedbackConversation ? Open<SendToCSPopup>("SendToCSPopup") : nullptr;
}
