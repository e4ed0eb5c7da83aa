/*
 * Leads from the help window to the support conversation: WriteButton closes this popup first,
 * then opens the other one in its place.
 */
#include "ui/popups/support/HelpPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/popups/SupportPopups.h"

void HelpPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("WriteButton", WriteButton, FieldRule::Required);
}

void HelpPopup::OnStart() {
  OnAnswer(WriteButton, [this] {
    Close();
    SupportPopups::OpenConversationPopup();
  });
}

Popup* SupportPopups::OpenHelpPopup() {
  return Open<HelpPopup>("HelpPopup");
}
