/*
 * Lets a tester jump straight to a popup, a recorded play or another universe. Each page turns its
 * source, a fixed list, the account's recent plays or the loader's universes, into rows with
 * callbacks. Replays and universes take the same path: the choice is first stored in the shared
 * universe selector, and only then does a scene transition start, so the selection is in place
 * when the next scene opens.
 */
#include "debug/panels/SelectorPanels.h"

#include <algorithm>

#include "app/level/LevelReplayBuilder.h"
#include "context/KQConstants.h"
#include "debug/DebugManager.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/RewardIds.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/QuestionPopups.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/popups/rating/RateThisAppPopup.h"

namespace {

const Logger logger("ReplaySelectorPanel");

KQUniverseManager& Universes() {
  return Services::Need<UniverseAccessor>().GetManager();
}

void AskForRating() {
  // A reference into the player's data, so the two values set here are in place when the rating
  // popup is attempted.
  auto& rating = Services::Need<PlayerManager>().PlayerData().History.AppRating;
  rating.Source = "debug";
  rating.PopupShouldTrigger = true;
  RateThisAppPopup::AttemptShowRating();
}

void OpenWithSound(const char* popup, const char* sound) {
  BaseAudioManager::PlayAudio(sound);
  PopupOpenings::OpenSimplePopup(popup);
}

}  // namespace

void PopupSelectorPanel::PopupOption(const std::string& title, std::function<void()> open) {
  // The callback owns the moved function. The page closes as the last step, after the popup has
  // been opened.
  ActionOption(title, [this, open = std::move(open)] {
    open();
    Close();
  });
}

void PopupSelectorPanel::AddOptions() {
  // Uses a plain row, so the page isn't closed after this one.
  ActionOption("Rate This App", AskForRating);
  PopupOption("Send Lives To Friends Popup", [] { FriendsPopups::OpenSendLivesPopup(); });
  PopupOption("Stay Up To Date Popup", [] { QuestionPopups::OpenNotificationsPermissionPopup(); });
  PopupOption("Error FB connect Popup",
              [] { OpenWithSound("FBFailPopup", AudioConstants::SFX_FACEBOOK_FAILURE); });
  PopupOption("Success FB connect Popup",
              [] { OpenWithSound("FBSuccessPopup", AudioConstants::SFX_FACEBOOK_SUCCESS); });
  PopupOption("Lives Refilled Banner", [] { LivesPopups::ShowLivesFullBanner(nullptr); });
  PopupOption("FB Share Success Banner", [] {
    GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner", "FACEBOOK_SHARE_SUCCESS_BANNER", 0.3f,
                                           nullptr);
  });
  PopupOption("Already Full Lives Popup", [] { LivesPopups::OpenLivesAlreadyFullPopup(); });
  PopupOption("Video Failed Popup", [] { StorePopups::ShowVideoFailedPopup(); });
  PopupOption("Video Success Popup", [] {
    StorePopups::Show(StorePopups::MakeVideoSuccessPopup({{RewardIds::LivesRegeneratable, 1}}));
  });
}

void ReplaySelectorPanel::PlayReplay(const std::string& recording) {
  // A stored play may lack its recording, so its row ends here with a warning and the scene stays
  // as it is.
  if (recording.empty()) return logger.Warn("Only the place of this play was kept");
  UniverseSelector& selector = Universes().GetSelector();
  selector.OverrideInGameSelection(LevelReplayBuilder::ReplaySelectionKey);
  // Selects under the same key that was set as the override, so the two calls must keep matching.
  selector.SelectLevel(recording, LevelReplayBuilder::ReplaySelectionKey);
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
}

void ReplaySelectorPanel::AddOptions() {
  std::vector<ReplayLocationProfile> plays =
      Services::Need<AccountManager>().AccountData.MostRecentPlaythroughs;
  // Reverses the local copy, not the account's list. Stored plays A, B, C become C, B, A, so the
  // replay row at the top takes C.
  std::ranges::reverse(plays);
  const auto add = [this](const std::string& title, const ReplayLocationProfile& play) {
    // Copies the recording, since the list of plays is gone when the row is tapped.
    ActionOption(title, [recording = play.OptionalConnectedPlaythroughData] { PlayReplay(recording); });
  };
  if (!plays.empty())
    add("Watch Replay Last (" + plays[0].LevelNumber + " - " + plays[0].Location + ")", plays[0]);
  ActionOption(Separator);
  for (const ReplayLocationProfile& play : plays) {
    add("Level " + play.LevelNumber + " (" + play.Location + "---" + play.PlaythroughId + ")", play);
  }
  ActionOption(Separator);
}

void UniverseSelectorPanel::AddOptions() {
  for (const auto& universe : Universes().GetLoader().GetAllUniverses()) {
    // With a filter of one id, the other universes get no row.
    if (!AllowedUniverses.empty() &&
        std::ranges::find(AllowedUniverses, universe->Id) == AllowedUniverses.end())
      continue;
    // Keeps the id rather than the universe, which is looked up again on the tap.
    ActionOption(universe->Description, [id = universe->Id] { SwitchToUniverse(id); });
  }
}

void UniverseSelectorPanel::SwitchToUniverse(const std::string& id) {
  const auto universe = Universes().GetLoader().GetUniverse(id);
  // If the loader finds no such universe, the selection and the scene stay unchanged.
  if (!universe) return;
  Universes().GetSelector().SelectUniverse(universe.get());
  DebugManager::UnlockDebugUniverseLevels(*universe);
  Universes().GetSelector().ClearWorldSelection();
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}
