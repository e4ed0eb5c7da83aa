/*
 * Keeps a button's label and reward in step with the connection to Facebook. Refresh stores the
 * label key for the current state in _key, and the button refreshes again once GetLabelKey gives a
 * different key. A click goes through ButtonWasSelected, which runs the owner's action only when
 * the device is online, GameSparks is logged in and the label is still current.
 */
#include "ui/social/FacebookButtonRig.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/online/GameSparksService.h"

void FacebookButtonRig::Describe(Fields& fields) {
  fields("Button", Button, FieldRule::Required);
  fields("LocalizedButtonLabel", LocalizedButtonLabel, FieldRule::Required);
  fields("CoinObject", CoinObject);
  fields("CoinLabel", CoinLabel);
  fields("OwnKey", OwnKey);
}

void FacebookButtonRig::OnCreate() {
  Button->Clicked.ListenForever([this] { ButtonWasSelected(); });
}

// A missing login to Facebook comes first, even offline. With a login but no SDK session, the
// button asks to reconnect only while online; offline it keeps ownKey.
std::string FacebookButtonRig::GetLabelKey(const std::string& ownKey) {
  const ISocialService& service = Services::Need<ISocialService>();
  if (!service.IsLoggedIntoFacebook()) return CONNECT_KEY;
  return DeviceInfo::HasInternet() && !service.IsLoggedIntoFacebookSdk() ? RECONNECT_KEY : ownKey;
}

bool FacebookButtonRig::WillConnectOrReconnectToFacebook() {
  // With an empty own key, only CONNECT_KEY or RECONNECT_KEY can make the result non-empty.
  return !GetLabelKey("").empty();
}

void FacebookButtonRig::Refresh() {
  _key = GetLabelKey(OwnKey);
  LocalizedRichUiText::Show(LocalizedButtonLabel, _key);
  // The reward is only given once, even if the player logs out and connects again.
  const bool brings = _key == CONNECT_KEY &&
                      !Services::Need<PlayerManager>().PlayerData().HasPlayerReceivedFacebookConnectionBonus;
  const std::string reward = brings ? Services::Need<KQRewardablesManager>().Facebook.GetRewardString() : "";
  if (CoinObject) CoinObject->SetActive(!reward.empty());
  if (CoinLabel) CoinLabel->Text = reward;
}

void FacebookButtonRig::ButtonWasSelected() {
  if (!DeviceInfo::HasInternet()) {
    ProblemPopups::ShowNoInternetPopup();
    return;
  }
  if (!Services::Need<GameSparksService>().IsLoggedIn()) return ProblemPopups::ShowGeneralErrorPopup();
  // If the state has changed since the last update, the action wouldn't match the label.
  if (_key != GetLabelKey(OwnKey)) {
    // Shows the label for the new state, so that the next click can pass this check.
    Refresh();
    return ProblemPopups::ShowGeneralErrorPopup();
  }
  SafeInvoke(_onClickAction);
}
