#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Services.h"
#include "framework/threading/Actions.h"
#include "framework/threading/ThreadUtil.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/social/SocialService.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/social/SocialNetwork.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/social/FacebookButtonRig.h"

namespace {

using Transitions = BaseSceneTransitionController;

/// Time for reading the message before the next step.
constexpr float FACEBOOK_START_DELAY_SEC = 0.8f;

/// Shows a waiting message and then starts the request. `ask` receives the popup, which may be null, and must
/// close it.
void ShowConnecting(std::function<void(Handle<Popup>)> ask) {
  Popup* made = SocialPopups::Make<Popup>("FBConnectingPopup");
  if (!made) return ask(nullptr);
  const Handle popup = made;
  // The popup opens again after the social network's window, but the request must be sent only once.
  made->OnOpenCompletion.ListenForever(Actions::RunOnce<>([popup, ask = std::move(ask)] {
    KQPopupAccessor::Instance()->Delay([popup, ask] { ask(popup); }, FACEBOOK_START_DELAY_SEC);
  }));
  SocialPopups::Show(made);
}

void CloseIfThere(const Handle<Popup>& popup) {
  if (popup) popup->Close();
}

bool IsOnMap() {
  return Engine::Current().FindComponent<MapSceneController>() != nullptr;
}

/// Makes the map open at the truck: the last played level may belong to another player.
void ForgetLastPlayedLevel() {
  Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession.reset();
}

void GiveConnectionBonus() {
  PlayerData& player = Services::Need<PlayerManager>().PlayerData();
  if (player.HasPlayerReceivedFacebookConnectionBonus) return;
  player.HasPlayerReceivedFacebookConnectionBonus = true;
  const std::vector<RewardGrant> bonus = Services::Need<KQRewardablesManager>().Facebook.GenerateRewards();
  const char* source = CollectionSourceOptions::FacebookConnectAward;
  // The map is loading, and then shows all unopened boxes itself.
  const bool isShownNow = !IsOnMap();
  for (const RewardGrant& reward : MysteryBoxModule::OfPayment(source, bonus))
    Services::Need<LiveOpsManager>().GiveReward(reward, source, isShownNow);
  // Counts once, even if another device has connected at the same time.
  player.LiveOpsData.Payments.AddPayment(source, bonus);
  // Waits for the end of the transition, because its view would cover the popup.
  ThreadUtil::WaitFor([] { return !Transitions::IsTransitioning(); },
                      [bonus] {
                        BaseAudioManager::PlayAudio(AudioConstants::SFX_FACEBOOK_SUCCESS);
                        SimpleInfoPopup* popup = SocialPopups::OpenSimplePopup("FBSuccessPopup");
                        if (popup) popup->ShowRewards(bonus);
                      });
}

void FinishConnection(bool isConnected, const SocialPopups::Action& callback) {
  if (!isConnected || !Services::Need<ISocialService>().IsLoggedIntoFacebook()) {
    BaseAudioManager::PlayAudio(AudioConstants::SFX_FACEBOOK_FAILURE);
    SocialPopups::OpenSimplePopup("FBFailPopup");
    return SafeInvoke(callback);
  }
  // Connecting may have loaded another player, so the map is reloaded.
  if (IsOnMap()) {
    ForgetLastPlayedLevel();
    Transitions::TransitionToScene(KQConstants::MapSceneName, false);
  } else {
    Transitions::HideDefaultTransition();
  }
  SafeInvoke(callback);
  GiveConnectionBonus();
  Preferences& device = Engine::Current().GetPreferences();
  device.SetInt(FacebookButtonRig::PREFS_KEY, device.GetInt(FacebookButtonRig::PREFS_KEY) + 1);
  device.Save();
}

}  // namespace

void SocialPopups::DoConnectToFacebookPopupFlow(const std::string& entryPoint, Action callback) {
  if (!DeviceInfo::HasInternet()) {
    ProblemPopups::ShowNoInternetPopup();
    return;
  }
  // Nothing is saved until the player has connected or has given up, which can take minutes.
  Services::Need<IPlayerSaving>().SaveNow();
  FriendsPopups::SetShouldOfferSendingLives(false);
  ShowConnecting([=](const Handle<Popup>& popup) {
    Services::Need<ISocialService>().ConnectToFacebook(entryPoint, [popup, callback](bool isConnected) {
      CloseIfThere(popup);
      FinishConnection(isConnected, callback);
    });
  });
}

void SocialPopups::DoFacebookShare(const std::string& levelNumber, const std::string& levelMode,
                                   std::function<void(bool)> onShareCompletion, Action leaveMapAction) {
  ShowConnecting([=](const Handle<Popup>& popup) {
    Services::Need<ISocialService>().ShareLevelWin(levelNumber, levelMode, [=](bool isShared) {
      SafeInvoke(onShareCompletion, isShared);
      CloseIfThere(popup);
      // On a server, the shared text contains an invitation.
      const bool isInvitation = Services::Need<SocialNetwork>().HasPasswords();
      const char* success = isInvitation ? "INVITATION_SHARED_BANNER" : "FACEBOOK_SHARE_SUCCESS_BANNER";
      GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner",
                                             isShared ? success : "FACEBOOK_SHARE_FAIL_BANNER", 0.3f,
                                             isShared ? leaveMapAction : nullptr);
    });
  });
}

void SocialPopups::ShowLoggedOut() {
  if (IsOnMap()) {
    ForgetLastPlayedLevel();
    Transitions::TransitionToScene(KQConstants::MapSceneName, false);
  }
  ThreadUtil::WaitFor([] { return !Transitions::IsTransitioning(); },
                      [] { OpenSimplePopup("LoggedOutPopup"); });
}

void SocialPopups::DoFacebookDisconnect(Action afterwards) {
  Transitions::ShowDefaultTransition(false);
  Services::Need<ISocialService>().DisconnectFacebook([afterwards = std::move(afterwards)] {
    const bool wasOnMap = IsOnMap();
    SafeInvoke(afterwards);
    if (wasOnMap) {
      ForgetLastPlayedLevel();
      Transitions::TransitionToSceneWithExistingTransitionView(KQConstants::MapSceneName, false);
    } else {
      Transitions::HideDefaultTransition();
    }
  });
}
