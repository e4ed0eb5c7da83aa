/*
 * Runs the log-in, log-out and game service buttons of the settings window. Refresh copies the
 * Google Play state into the buttons and remembers it, and OnFrame compares that copy with the
 * live state to notice changes made elsewhere. Log-in and log-out flows finish in callbacks that
 * call Refresh if this component still exists.
 */
#include "ui/drawer/SocialSettings.h"

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/views/LocalizedRichUiText.h"

namespace {

/// Returns an action that shows a message instead if there is no internet connection.
std::function<void()> WhenOnline(std::function<void()> action) {
  // The connection is tested at each click, not when the listener is made, so the button works
  // again as soon as the device is back online.
  return [action = std::move(action)] {
    if (DeviceInfo::HasInternet()) return action();
    ProblemPopups::ShowNoInternetPopup();
  };
}

}  // namespace

void SocialSettings::Describe(Fields& fields) {
  fields("FacebookButton", FacebookButton, FieldRule::Required);
  fields("FacebookReconnectBadge", FacebookReconnectBadge);
  fields("GooglePlayButton", GooglePlayButton, FieldRule::Required);
  fields("GooglePlayButtonText", GooglePlayButtonText, FieldRule::Required);
  fields("DisplayGoogleLeaderboardsButton", DisplayGoogleLeaderboardsButton, FieldRule::Required);
  fields("DisplayGoogleAchievementsButton", DisplayGoogleAchievementsButton, FieldRule::Required);
}

void SocialSettings::OnCreate() {
  FacebookButton->AddOnClickAction([this] { ConnectOrLogOut(); });
  GooglePlayButton->Clicked.ListenForever(WhenOnline([this] { LogIntoOrOutOfGooglePlay(); }));
  DisplayGoogleLeaderboardsButton->Clicked.ListenForever(
      WhenOnline([] { Services::Need<ISocialService>().OpenGooglePlayLeaderboards(); }));
  DisplayGoogleAchievementsButton->Clicked.ListenForever(
      WhenOnline([] { Services::Need<ISocialService>().OpenGooglePlayAchievements(); }));
}

void SocialSettings::Refresh() {
  FacebookButton->Refresh();
  const bool isLoggedIn = Services::Need<ISocialService>().IsLoggedIntoGooglePlay();
  // Remembered for the comparison in OnFrame, which would otherwise call Refresh every frame while
  // logged in.
  _isLoggedIntoGooglePlay = isLoggedIn;
  LocalizedRichUiText::Show(GooglePlayButtonText,
                            isLoggedIn ? "GAME_SERVICES_LOGOUT" : "GAME_SERVICES_LOGIN");
  DisplayGoogleLeaderboardsButton->Object().SetActive(isLoggedIn);
  DisplayGoogleAchievementsButton->Object().SetActive(isLoggedIn);
}

void SocialSettings::OnFrame() {
  if (FacebookReconnectBadge) {
    // Checked every frame with the button's own key, so the badge follows the text the button
    // offers.
    const std::string key = FacebookButtonRig::GetLabelKey(FacebookButton->OwnKey);
    FacebookReconnectBadge->SetActive(key == FacebookButtonRig::RECONNECT_KEY);
  }
  if (Services::Need<ISocialService>().IsLoggedIntoGooglePlay() != _isLoggedIntoGooglePlay) Refresh();
}

void SocialSettings::ConnectOrLogOut() {
  // Holds a handle instead of a bare this, because the popup may finish after the settings window
  // has been destroyed.
  const auto refresh = [self = Handle(this)] {
    if (self) self->Refresh();
  };
  // Both log-ins must be present to offer the log-out. If just one of them is, the player gets the
  // connect flow, which can restore the other.
  if (Services::Need<ISocialService>().IsLoggedIntoFacebookSdk() &&
      Services::Need<ISocialService>().IsLoggedIntoFacebook()) {
    SocialPopups::ShowFacebookLogout([refresh] { SocialPopups::DoFacebookDisconnect(refresh); });
  } else {
    SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Settings, refresh);
  }
}

void SocialSettings::LogIntoOrOutOfGooglePlay() {
  ISocialService& service = Services::Need<ISocialService>();
  if (service.IsLoggedIntoGooglePlay()) {
    service.DisconnectGooglePlay();
    // Disconnecting refreshes at once, while connecting below waits for its callback and refreshes
    // whatever the result.
    return Refresh();
  }
  service.ConnectToGooglePlay([self = Handle(this)](bool) {
    if (self) self->Refresh();
  });
}
