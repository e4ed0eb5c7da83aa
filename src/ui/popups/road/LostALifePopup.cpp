/*
 * Shows how a level was lost or left, then leads to a replay, to the map or to an offer of lives.
 * Populate fills the popup from the active selection, OnEnable starts the sounds and the breaking
 * heart, and OnFrame updates the timer of unlimited lives. _exitPopupState holds the next step and
 * DidClose carries it out, so the state must be set before Close. ReplayLevel and ExitLevel are
 * static, so the actions given to the lives offer don't depend on this popup still existing. Shops
 * get popups of their own, both after a loss and for a replay.
 */
#include "ui/popups/road/LostALifePopup.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/LevelEndPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/popups/lives/HeartDisplayPopupComponentView.h"

namespace {

const Logger logger("LostALifePopup");

PlayerManager& Player() {
  return Services::Need<PlayerManager>();
}

std::shared_ptr<LevelSelection> GetSelection() {
  return Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
}

// Must be true before MakeEntryPopup is called, which uses the selection and its node without
// checking them. It also rejects a level that isn't unlocked in the active progress.
bool IsReplayPossible() {
  const auto selection = GetSelection();
  const auto progress = Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  return selection && selection->Node && progress && progress->IsLinearNodeUnlocked(selection->Index);
}

/// Returns the popup for playing the selected level again.
Popup* MakeEntryPopup() {
  const auto selection = GetSelection();
  const auto universe = Services::Need<UniverseAccessor>().GetManager().GetLoader().GetUniverse(
      selection->Node->AssociatedUniverseId);
  // A missing universe and a world of another type both give null, which is passed on as it is.
  const auto world = std::dynamic_pointer_cast<KQWorldProfile>(
      universe ? universe->GetWorldByNumber(selection->Node->AssociatedWorldId) : nullptr);
  if (const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(selection->Node)) {
    return MapPopups::GetEnterShopPopup(false, shop, world);
  }
  const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(selection->Mini());
  // Null if the selection is neither a shop nor a level of the expected type.
  return level ? MapPopups::GetLevelEnterPopup(level, selection->Node, world) : nullptr;
}

}  // namespace

void LostALifePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ReplayBtn", ReplayBtn, FieldRule::Required);
  fields("LevelNumberLbl", LevelNumberLbl, FieldRule::Required);
  fields("DescriptionText", DescriptionText, FieldRule::Required);
  fields("DelayBeforeHeartBreak", DelayBeforeHeartBreak);
  fields("DelayBeforeMusicStartsAgain", DelayBeforeMusicStartsAgain);
  fields("HeartPanel", HeartPanel, FieldRule::Required);
  fields("InfiniteLivesContainer", InfiniteLivesContainer, FieldRule::Required);
  fields("InfiniteLivesTimer", InfiniteLivesTimer, FieldRule::Required);
  fields("Story", Story);
}

void LostALifePopup::OnStart() {
  OnAnswer(ReplayBtn, [this] { CheckForLivesBeforeReplay(); });
}

void LostALifePopup::Populate(bool leftBeforePlaying) {
  LeftBeforePlaying = leftBeforePlaying;
  // Read once, so the description, hearts and timer agree with each other even if the unlimited
  // time ends while the popup is open.
  IsUnlimitedActive = Player().TimedRewardInventoryModule.IsUnlimitedLivesActive();
  // The default for closing without pressing replay. It also replaces a choice left over from an
  // earlier use.
  _exitPopupState = ExitDirections::ShouldExitToMap;
  SetDescription();
  // Unlimited outranks the other two states, as it does in SetDescription, because no hearts are
  // shown then.
  if (Story) Story->SetStateActive(IsUnlimitedActive ? "Unlimited" : leftBeforePlaying ? "Left" : "Lost");
  HeartPanel->Object().SetActive(!IsUnlimitedActive);
  InfiniteLivesContainer->SetActive(IsUnlimitedActive);
  if (!IsUnlimitedActive) {
    // The life has already been subtracted, but its heart must still be shown breaking.
    const int lives = Player().LivesModule.GetLives();
    // With 3 lives left after a loss, this shows 4 hearts, and OnEnable later animates down to 3.
    // After leaving early it shows 3, and nothing breaks.
    HeartPanel->PopulateWithHearts(leftBeforePlaying ? lives : lives + 1, LivesModule::GenerationMax);
  }
  // Kept for SetUpMusic, which later checks whether the same level is still selected.
  _selection = GetSelection();
  LevelNumberLbl->Text = KQUniverseManager::GetLevelDescriptionForSelection(_selection.get());
}

void LostALifePopup::SetDescription() {
  LocalizedRichUiText::Show(DescriptionText, IsUnlimitedActive   ? "UNLIMITED_LIVES_POPUP_DESC"
                                             : LeftBeforePlaying ? "EARLY_LEAVE_DESC"
                                                                 : "HEART_LOST_DESC");
}

void LostALifePopup::ShowNoMoveLeft() {
  // Replaces the text set by SetDescription, so it must be called after Populate.
  LocalizedRichUiText::Show(DescriptionText, "NO_MOVE_LEFT_DESC");
}

void LostALifePopup::OnEnable() {
  SetUpMusic();
  // In these cases Populate added no extra heart, so there is none to break.
  if (LeftBeforePlaying || IsUnlimitedActive) return;
  // Lives are counted when the delay ends, so the animation stops at the current number. The
  // popup's own delay will do here, as only its own view is changed.
  Delay([this] { HeartPanel->AnimateWithHearts(Player().LivesModule.GetLives()); }, DelayBeforeHeartBreak);
}

void LostALifePopup::SetUpMusic() {
  // Keeps the sounds from starting over if the popup is enabled again. Without a selection the
  // flag stays unset, so enabling it after Populate can still start them.
  if (_isMusicTriggered || !_selection) return;
  _isMusicTriggered = true;
  BaseAudioManager::StopAllMusic();
  BaseAudioManager::PlayAudio("sfx_game_lose-stinger");
  BaseAudioManager* audio = BaseAudioManager::Instance();
  if (!audio) return;
  // Uses the audio manager's delay, because the popup may be destroyed before the music starts.
  audio->Delay(
      [last = _selection] {
        // When the delay ends, the player may be on the map or in another level, where this music
        // would be wrong. The captured pointer keeps the old selection alive for the comparison,
        // even if the popup is gone.
        const bool isInLevel = Engine::Current().GetScenes().Active().Name == KQConstants::LevelSceneName;
        const auto selection = GetSelection();
        if (isInLevel && selection && selection->UniqueIdentifier == last->UniqueIdentifier) {
          AudioManager::PlayLevelMusic(last->Setup->Id);
        }
      },
      DelayBeforeMusicStartsAgain);
}

void LostALifePopup::OnFrame() {
  if (!IsUnlimitedActive) return;
  const std::string timeLeft = Player().TimedRewardInventoryModule.TimeLeftInfiniteLives();
  // An empty text leaves the last time on the label instead of blanking it.
  if (!timeLeft.empty()) InfiniteLivesTimer->Text = timeLeft;
}

void LostALifePopup::CheckForLivesBeforeReplay() {
  // Uses the current state, because unlimited lives may have ended since the popup opened.
  if (!Player().LivesModule.HasLives(1)) return AttemptToGetMoreLives();
  _exitPopupState = ExitDirections::ShouldReplayLevel;
  Close();
}

void LostALifePopup::AttemptToGetMoreLives() {
  logger.Debug("Attempt to get more lives");
  const auto replay = [] {
    logger.Debug("Successfully obtained lives: Replay Level now");
    ReplayLevel();
  };
  const auto exit = [] {
    logger.Debug("Failed to obtained lives: Exit Level now");
    ExitLevel();
  };
  // The source matters: OutOfLivesPopup runs its failure action on Back only if it was opened with
  // InLevel. With another source, backing out would leave the player in the lost level.
  const Popup* offer = LivesPopups::OpenBuyMoreLivesPopup(SpendCoinEntryPointOptions::InLevel, replay, exit);
  // An open offer continues through its two actions, so DidClose must do nothing, or the scene
  // would change beneath the offer. If none opened, the state is still ShouldExitToMap from
  // Populate, and closing leads to the map.
  if (offer) _exitPopupState = ExitDirections::ExitHandledByNextPopup;
  Close();
}

void LostALifePopup::DidClose() {
  Popup::DidClose();
  // ExitHandledByNextPopup matches neither check. At most one of the two steps runs, because
  // ReplayLevel doesn't change the state.
  if (_exitPopupState == ExitDirections::ShouldReplayLevel) ReplayLevel();
  if (_exitPopupState == ExitDirections::ShouldExitToMap) ExitLevel();
}

void LostALifePopup::ExitLevel() {
  logger.Debug("Exit Level Called");
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}

void LostALifePopup::ReplayLevel() {
  logger.Debug("Replay Level Called");
  if (!IsReplayPossible()) return ExitLevel();
  // Before the popup is made, so that it offers the boosters of events that start with the replay.
  Services::Need<LiveOpsManager>().Flush(KQLiveOpsManager::Triggers::LevelReplay);
  // This popup has already closed, so if the next one can't be shown, the player would be left in
  // a finished level with nothing to press.
  if (!PopupOpenings::Show(MakeEntryPopup(), false)) ExitLevel();
}

void LostALifePopup::Clean() {
  Popup::Clean();
  LeftBeforePlaying = IsUnlimitedActive = false;
}

Popup* LevelEndPopups::OpenLostPopup(bool leftBeforePlaying) {
  const auto selection = GetSelection();
  // Without a selection the cast yields null and the ordinary popup opens. Inside the branch
  // selection can't be null, because the shop came from it.
  if (const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(selection ? selection->Node : nullptr)) {
    return OpenLostShopPopup(shop, leftBeforePlaying, selection->UniqueIdentifier);
  }
  return Open<LostALifePopup>("LostALifePopup", &LostALifePopup::Populate, leftBeforePlaying);
}
