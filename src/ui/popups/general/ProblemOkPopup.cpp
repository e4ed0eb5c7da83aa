/*
 * Fills a popup that has one button and provides functions that open it for common problems.
 * Initialize sets the texts by key, looks for a picture that fits the title and ties the button to
 * the given action or to closing. The general error and the failure to open a page both go through
 * OpenProblemOkPopup.
 */
#include "ui/popups/general/ProblemOkPopup.h"

#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/resources/ObjectLink.h"
#include "presentation/popups/ProblemPopups.h"

void ProblemOkPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
  fields("TitleText", TitleText, FieldRule::Required);
  fields("MessageText", MessageText, FieldRule::Required);
  fields("OkayButtonText", OkayButtonText, FieldRule::Required);
  fields("Picture", Picture);
  fields("Pictures", Pictures);
}

void ProblemOkPopup::Initialize(const std::string& titleKey, const std::string& messageKey,
                                const std::string& buttonTextKey, OkAction okAction) {
  TitleText->SetLocalizeKey(titleKey);
  MessageText->SetLocalizeKey(messageKey);
  OkayButtonText->SetLocalizeKey(buttonTextKey);
  const auto own = Pictures.Get(titleKey);
  // The image keeps its current sprite if no picture is listed under the title key.
  if (Picture && own) Picture->Sprite = own;
  // OnTap instead of OnAnswer, because the action may leave the popup open.
  OnTap(OkayButton, [this, okAction = std::move(okAction)] {
    if (okAction) {
      // The action receives the popup so that it can close it. Nothing here closes it afterwards.
      okAction(*this);
    } else {
      Close();
    }
  });
}

ProblemOkPopup* ProblemPopups::OpenProblemOkPopup(const std::string& titleKey, const std::string& messageKey,
                                                  const std::string& buttonTextKey,
                                                  ProblemOkPopup::OkAction okAction) {
  return Open<ProblemOkPopup>("ProblemOkPopup", &ProblemOkPopup::Initialize, titleKey, messageKey,
                              buttonTextKey, std::move(okAction));
}

void ProblemPopups::OpenPage(const std::string& address) {
  // An empty address ends here without a message to the player.
  if (address.empty()) return;
  // The second argument handles failure: it tells the player that no browser could open the page.
  Engine::Current().GetDevice().OpenAddress(
      address, [] { OpenProblemOkPopup("NO_BROWSER_TITLE", "NO_BROWSER_MESSAGE", "OKAY_BUTTON", nullptr); });
}

void ProblemPopups::ShowGeneralErrorPopup(const std::string& customMessageKey) {
  // Only the message can be replaced. The title key stays the same, and so does the picture chosen
  // by it.
  OpenProblemOkPopup("LEVEL_ERROR_TITLE", customMessageKey.empty() ? "LEVEL_ERROR_MESSAGE" : customMessageKey,
                     "OKAY_BUTTON", nullptr);
}
