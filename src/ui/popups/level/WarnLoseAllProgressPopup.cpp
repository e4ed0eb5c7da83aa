/*
 * Asks before progress is given up and runs one of two actions supplied by the opener. Both
 * buttons and the back key end in CloseAndRun, so the popup closes after either choice.
 */
#include "ui/popups/level/WarnLoseAllProgressPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/popups/LevelPopups.h"

void WarnLoseAllProgressPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("GiveUpButton", GiveUpButton, FieldRule::Required);
  fields("KeepGoingButton", KeepGoingButton, FieldRule::Required);
}

void WarnLoseAllProgressPopup::Initialize(Action giveUpAction, Action keepGoingAction) {
  _giveUpAction = std::move(giveUpAction);
  _keepGoingAction = std::move(keepGoingAction);
}

void WarnLoseAllProgressPopup::OnStart() {
  OnAnswer(GiveUpButton, [this] { CloseAndRun(_giveUpAction); });
  OnAnswer(KeepGoingButton, [this] { Back(); });
}

void WarnLoseAllProgressPopup::CloseAndRun(Action action) {
  // Runs before Close, while the popup is still open. The action is a parameter by value, so the
  // call doesn't depend on the members.
  SafeInvoke(action);
  Close();
}

Popup* LevelPopups::OpenWarnLoseAllShopProgressPopup(Action giveUpAction, Action keepGoingAction) {
  return Open<WarnLoseAllProgressPopup>("Meta2_Stop_Popup", &WarnLoseAllProgressPopup::Initialize,
                                        std::move(giveUpAction), std::move(keepGoingAction));
}
