/*
 * Puts an error message and its details into two labels. It ties no button itself and leaves
 * closing to Popup.
 */
#include "ui/popups/general/LevelErrorPopup.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/popups/LevelPopups.h"

void LevelErrorPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ErrorMessageLbl", ErrorMessageLbl, FieldRule::Required);
  fields("StackTraceLbl", StackTraceLbl, FieldRule::Required);
}

void LevelErrorPopup::Initialize(const std::string& errorMessage, const std::string& stackTrace) {
  // Both texts are escaped, so that characters in an error or a stack trace aren't taken for text
  // markup.
  ErrorMessageLbl->Text = TextLayout::Escape(errorMessage);
  StackTraceLbl->Text = TextLayout::Escape(stackTrace);
}

LevelErrorPopup* LevelPopups::OpenLevelErrorPopup(const std::string& message, const std::string& stackTrace) {
  return Open<LevelErrorPopup>("LevelErrorPopup", &LevelErrorPopup::Initialize, message, stackTrace);
}
