/*
 * Runs the popup shown before a level, from selecting the level in the catalogue to changing the
 * scene after closing. Initialize stores the level and node and fills the views, and OnEnable
 * relies on both for the music and the stars. The play button leads to EnterLevel, which checks
 * lives, hands over the boosters and sets _shouldGoToLevel. This flag carries the decision through
 * closing: OnDisable uses it for the map's music and DidClose for the next scene. Clean drops the
 * level and node, so Initialize must run again before the popup is reused.
 */
#include "ui/popups/road/EnterLevelPopup.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/engine/profiles/SessionSetup.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/audio/PrepareMusic.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/views/ThemePicture.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/DebugLevelView.h"
#include "ui/popups/road/StarsAchievedPopupComponentView.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"

namespace {

const Logger logger("EnterLevelPopup");
constexpr const char* BossMusic = "mus_popup_boss";
}  // namespace

void EnterLevelPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ModeSprites", ModeSprites);
  fields("ModeImageView", ModeImageView, FieldRule::Required);
  fields("ModeText", ModeText, FieldRule::Required);
  fields("LevelNumberText", LevelNumberText, FieldRule::Required);
  fields("StarsAchieved", StarsAchieved, FieldRule::Required);
  fields("BoosterWheel", BoosterWheel, FieldRule::Required);
  fields("EnterLevelButton", EnterLevelButton, FieldRule::Required);
  fields("SocialWheel", SocialWheel);
  fields("HardModeViewSwitcher", HardModeViewSwitcher, FieldRule::Required);
  fields("DebugView", DebugView);
}

void EnterLevelPopup::OnStart() {
  OnAnswer(EnterLevelButton, [this] { EnterLevel(); });
}

void EnterLevelPopup::Initialize(std::shared_ptr<KQMiniLevelProfile> level, std::shared_ptr<NodeProfile> node,
                                 std::shared_ptr<KQWorldProfile> world) {
  logger.Debug("Initialize the Enter Level Popup");
  _level = std::move(level);
  _node = std::move(node);
  // A value left over from an earlier use would start the level even if the player closes the
  // popup without playing.
  _shouldGoToLevel = false;
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  // Makes this level the active selection, which EnterLevel later reads back to attach the
  // boosters. Without this step they would go to whatever was selected before.
  const auto selection = catalogue.SelectLevel(_node, _level->UniqueIdentifier, _level->Setup);
  catalogue.GetSelector().ClearOverrideInGameSelection();
  LevelNumberText->Text = KQUniverseManager::GetLevelDescriptionForSelection(selection.get());
  ShowMode();
  BoosterWheel->OfferForLevel(_node.get(), _level.get());
  // Stars won in gates don't count, so they aren't shown.
  StarsAchieved->Object().SetActive(!dynamic_cast<GateNodeProfile*>(_node.get()));
  if (SocialWheel) ShowFriends();
  if (DebugView) DebugView->PopulateWithLevel(_node, world.get());
}

void EnterLevelPopup::ShowMode() {
  // The setup's id serves twice: as the localization key of the mode's name and as the key into
  // ModeSprites. If ModeSprites has no entry for it, the image keeps its current sprite.
  const std::string& mode = _level->Setup->Id;
  const bool isHard = Services::Need<UniverseAccessor>().ShouldShowHardLevelIndicator(_level.get(), false);
  HardModeViewSwitcher->SetStateActive(isHard ? HardModeStateKey : NormalStateKey);
  ModeText->Text = LocalizationManager::Instance->Localize(mode);
  const std::string theme = Services::Need<UniverseAccessor>().GetManager().GetThemeOf(_node.get());
  if (const auto sprite = ModeSprites.Get(mode)) ModeImageView->Sprite = ThemePicture::Find(sprite, theme);
}

std::shared_ptr<LevelProgressProfile> EnterLevelPopup::GetRecord() const {
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // Null if no saga map progress is active. Callers then leave out the stars or the leaderboard.
  return progress ? progress->GetLevelProgress(_node.get(), _level->UniqueIdentifier, true) : nullptr;
}

void EnterLevelPopup::ShowFriends() {
  const auto record = GetRecord();
  // Without a record there is no score to show, so the wheel isn't filled and nothing listens for
  // a connection.
  if (!record) return;
  SocialWheel->PopulateLeaderboardWithPlayerScore(LevelLocation(_node.get(), _level->UniqueIdentifier),
                                                  record->Score,
                                                  FacebookConnectEntryPointOptions::EnterLevelPopupConnect);
  // Connecting may have loaded another player, so the popup closes.
  _connections =
      SocialWheel->ConnectFlowEnded.Listen([] { KQPopupAccessor::CloseAllPopupsOfType<EnterLevelPopup>(); });
}

bool EnterLevelPopup::IsBossLevel() const {
  // Finds the boss id anywhere in the setup's id, so ids with an added prefix or suffix count too.
  // OnDisable calls this without checking _level, which is null before Initialize and after Clean.
  return _level && _level->Setup->Id.find(BossModeSessionProfile::SessionId) != std::string::npos;
}

void EnterLevelPopup::OnEnable() {
  if (!_level) return;
  auto* map = GetEngine().FindComponent<MapSceneController>();
  // The boss music replaces the map's music, so it plays only where a map controller exists.
  if (IsBossLevel() && map) {
    map->StopMapAudio();
    BaseAudioManager::PlayAudio(BossMusic);
  }
  const auto record = GetRecord();
  if (record) StarsAchieved->PopulateWithStarsAchieved(false, record->NumberOfStars, nullptr);
}

void EnterLevelPopup::OnDisable() {
  auto* map = GetEngine().FindComponent<MapSceneController>();
  // The map's music returns only if the player isn't going to play. Otherwise EnterLevel has
  // already prepared the level's music, and both would compete.
  if (IsBossLevel() && map && !_shouldGoToLevel) map->BeginMapAudio();
  BaseAudioManager::StopMusic(BossMusic);
}

// Each path ends with AskAgain, which keeps the popup open for another answer, or with Close.
void EnterLevelPopup::EnterLevel() {
  // Comes first, so a level played by the computer needs no lives and uses up no boosters.
  if (DebugView && DebugView->RunAutoPlay()) return AskAgain();
  if (!Services::Need<PlayerManager>().LivesModule.HasLives(1)) {
    AskAgain();
    // Only the source is passed, so nothing here starts the level after a purchase. The player has
    // to press the button again.
    LivesPopups::OpenBuyMoreLivesPopup(SpendCoinEntryPointOptions::Map);
    return;
  }
  // Consumes boosters, so it must wait until the lives have been checked. It must also come before
  // Close, which clears the selection and would leave nothing to take along.
  BoosterWheel->TakeAlong(
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection().get());
  // Set before Close, because OnDisable and DidClose read it while the popup goes away.
  _shouldGoToLevel = true;
  PrepareMusic(IsBossLevel() ? AudioConstants::MUSIC_BOSS_LEVEL : AudioConstants::MUS_LEVEL_LOOP);
  // Prevents taps on the scene while the popup is closing.
  BaseSceneTransitionController::BlockUi(1);
  Close();
}

void EnterLevelPopup::Close() {
  // Ends selecting first, so taps can't change the boosters while the popup is closing. If the
  // player doesn't play, this also drops the selection without consuming it.
  BoosterWheel->Close();
  Popup::Close();
}

void EnterLevelPopup::DidClose() {
  Popup::DidClose();
  // If the popup closes unused on the map, neither branch applies and the player stays there.
  // After a lost level the popup can open in the level scene, and closing it then leads to the
  // map.
  if (_shouldGoToLevel) {
    BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  } else if (GetEngine().GetScenes().Active().Name != KQConstants::MapSceneName) {
    BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  }
}

void EnterLevelPopup::Clean() {
  Popup::Clean();
  _level = nullptr;
  _node = nullptr;
  if (SocialWheel) SocialWheel->Clean();
  // Destroys the booster buttons. The next Initialize makes new ones through OfferForLevel.
  BoosterWheel->Clean();
  if (DebugView) DebugView->Clean();
}

void EnterLevelPopup::PrepareForTutorials() {
  // A hard level also gets the normal look during a tutorial.
  HardModeViewSwitcher->SetStateActive(NormalStateKey);
  BoosterWheel->PrepareForTutorials();
  SetButtonsUsable(false);
}

void EnterLevelPopup::CleanupFromTutorials() {
  SetButtonsUsable(true);
  BoosterWheel->CleanUpFromTutorials();
}

// Covers the popup's own buttons and the social one, but not the boosters, which the callers
// handle through BoosterWheel. CloseButton and SocialWheel may be missing.
void EnterLevelPopup::SetButtonsUsable(bool isUsable) {
  EnterLevelButton->IsInteractable = isUsable;
  if (CloseButton) CloseButton->IsInteractable = isUsable;
  if (SocialWheel) SocialWheel->ConnectOrInviteButton->Button->IsInteractable = isUsable;
}

Popup* MapPopups::GetLevelEnterPopup(std::shared_ptr<KQMiniLevelProfile> level,
                                     std::shared_ptr<NodeProfile> node,
                                     std::shared_ptr<KQWorldProfile> world) {
  // Only makes the popup, and the caller has to show it. The replay after a lost level does this
  // with PopupOpenings::Show.
  return Make<EnterLevelPopup>("EnterLevelPopup", &EnterLevelPopup::Initialize, level, node, world);
}
