/*
 * Shows an error message with its stack trace in a popup, which `KQPopupAccessor` loads and fills
 * in one step.
 */
#include "ui/popups/LevelErrorPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/popups/KQPopupAccessor.h"

void LevelErrorPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("CloseBtn", CloseBtn, FieldRule::Required);
  fields("ErrorMessageLbl", ErrorMessageLbl, FieldRule::Required);
  fields("StackTraceLbl", StackTraceLbl, FieldRule::Required);
}

void LevelErrorPopup::OnStart() {
  CloseBtn->Clicked.ListenForever([this] { Close(); });
}

void LevelErrorPopup::Initialize(const std::string& errorMessage, const std::string& stackTrace) {
  // Both texts come from outside the localization, so they are escaped to be shown literally.
  ErrorMessageLbl->Text = TextLayout::Escape(errorMessage);
  StackTraceLbl->Text = TextLayout::Escape(stackTrace);
}

LevelErrorPopup* KQPopupAccessor::OpenLevelErrorPopup(const std::string& message,
                                                      const std::string& stackTrace) {
  // Null if loading fails or the popup is of another class; callers must expect that.
  auto* popup = dynamic_cast<LevelErrorPopup*>(LoadPopup("LevelErrorPopup"));
  if (popup) popup->Initialize(message, stackTrace);
  return popup;
}
