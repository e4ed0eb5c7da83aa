/*
 * Runs one of two actions supplied by the caller, depending on the player's answer. The opener
 * passes both actions through Initialize, and OnStart ties the buttons to them. The keep-going
 * button calls Back, so a tap on it and a back request take the same path into Decide.
 */
#include "ui/popups/gates/WarnLoseAllProgressPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "presentation/popups/KQPopupAccessor.h"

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
  OnAnswer(GiveUpButton, [this] { Decide(_giveUpAction); });
  OnAnswer(KeepGoingButton, [this] { Back(); });
}

void WarnLoseAllProgressPopup::Decide(Action action) {
  // The action runs first, so the popup isn't told to close until the action has returned.
  SafeInvoke(action);
  Close();
}

Popup* KQPopupAccessor::OpenWarnLoseAllShopProgressPopup(Action giveUpAction, Action keepGoingAction) {
  return Open<WarnLoseAllProgressPopup>("Meta2_Stop_Popup", &WarnLoseAllProgressPopup::Initialize,
                                        std::move(giveUpAction), std::move(keepGoingAction));
}
