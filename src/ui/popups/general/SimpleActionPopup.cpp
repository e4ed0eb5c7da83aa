/*
 * Runs the caller's action when the player confirms, then closes. Populate stores the action, and
 * the OK button leads to Okay.
 */
#include "ui/popups/general/SimpleActionPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/popups/SocialPopups.h"

void SimpleActionPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("OkayButton", OkayButton, FieldRule::Required);
}

void SimpleActionPopup::OnStart() {
  OnAnswer(OkayButton, [this] { Okay(); });
}

void SimpleActionPopup::Okay() {
  // The member is emptied before the call, so a second Okay only closes the popup.
  SafeInvoke(std::exchange(OnOkayAction, nullptr));
  Close();
}

SimpleActionPopup* SocialPopups::ShowFacebookLogout(std::function<void()> action) {
  return Open<SimpleActionPopup>("FBLogOutPopup", &SimpleActionPopup::Populate, std::move(action));
}
