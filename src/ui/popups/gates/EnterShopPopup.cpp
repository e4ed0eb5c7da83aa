/*
 * Picks the shop level that follows the levels already defeated, shows its title, progress and
 * booster wheel, and selects it in the catalogue. Initialize has to come first: OnEnable does
 * nothing without a shop, and EnterLevel reads the selection made there. Entering or leaving only
 * notes the destination in _nextScene and closes the popup. DidClose then loads that scene, and
 * OnDisable reads the same field to decide whether the map's audio resumes.
 */
#include "ui/popups/gates/EnterShopPopup.h"

#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/engine/profiles/SessionSetup.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/audio/PrepareMusic.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/gates/ShopLockedPopup.h"
#include "ui/popups/gates/ShopProgressBarPopupComponentView.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/DebugLevelView.h"

namespace {
constexpr const char* ShopMusic = "mus_popup_icecreamshop";
}

void EnterShopPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ShopTitleText", ShopTitleText, FieldRule::Required);
  fields("ShopFlavorText", ShopFlavorText, FieldRule::Required);
  fields("EnterLevelButton", EnterLevelButton, FieldRule::Required);
  fields("BoosterWheel", BoosterWheel, FieldRule::Required);
  fields("ProgressBar", ProgressBar, FieldRule::Required);
  fields("DebugView", DebugView);
}

void EnterShopPopup::Initialize(std::shared_ptr<::ShopNodeProfile> shop,
                                std::shared_ptr<KQWorldProfile> world) {
  ShopNodeProfile = std::move(shop);
  // Drops the destination of an earlier showing, which DidClose would otherwise load again.
  _nextScene.clear();
  const int defeated = ShopProgressProfile::NumberOfDefeatedLevels();
  // The text keys count from 1: with no level defeated they end in 1, with one defeated in 2.
  const std::string number = std::to_string(defeated + 1);
  ShopTitleText->Text = LocalizationManager::Instance->Localize("SHOP_LEVEL_TITLE_" + number);
  ShopFlavorText->Text = LocalizationManager::Instance->Localize("SHOP_LEVEL_FLAVOR_" + number);
  ProgressBar->SetMysteryBoxImage(*ShopNodeProfile);

  const MiniLevelList levels = ShopNodeProfile->GetConnectedLevelIds();
  // The index is held at the last level: with two levels and 2 defeated, min(2, 1) gives 1. The
  // empty case is tested first because size() - 1 would wrap around.
  const MiniLevelPtr level =
      levels.empty() ? nullptr : levels[std::min(static_cast<size_t>(defeated), levels.size() - 1)];
  // _nextScene is still empty here, so closing loads no scene.
  if (!level) return Close();
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  catalogue.SelectLevel(ShopNodeProfile, level->UniqueIdentifier, level->Setup);
  catalogue.GetSelector().ClearOverrideInGameSelection();
  // The cast yields null for a level of another type, and the wheel then receives null.
  BoosterWheel->OfferForLevel(ShopNodeProfile.get(), dynamic_cast<const KQMiniLevelProfile*>(level.get()));
  if (DebugView) DebugView->PopulateWithLevel(ShopNodeProfile, world.get());
}

void EnterShopPopup::OnStart() {
  OnAnswer(EnterLevelButton, [this] { EnterLevel(); });
}

void EnterShopPopup::OnEnable() {
  if (!ShopNodeProfile) return;
  // Delayed, because the progress bar's animator is enabled after this popup and then starts in its default
  // state.
  Delay(
      [this] {
        ProgressBar->PlayProgressBarAdvancement(ShopProgressProfile::NumberOfDefeatedLevels(), true);
      },
      0);
  // Without a map controller, as in a level scene, the music is left alone.
  auto* map = GetEngine().FindComponent<MapSceneController>();
  if (!map) return;
  map->StopMapAudio();
  BaseAudioManager::PlayAudio(ShopMusic);
}

void EnterShopPopup::OnDisable() {
  auto* map = GetEngine().FindComponent<MapSceneController>();
  if (!map) return;
  // The map's audio resumes only if the player stays on the map. A set _nextScene means that
  // another scene is about to load.
  if (_nextScene.empty()) map->BeginMapAudio();
  BaseAudioManager::StopMusic(ShopMusic);
}

bool EnterShopPopup::IsInLevel() const {
  // Every scene other than the map counts as a level.
  return GetEngine().GetScenes().Active().Name != KQConstants::MapSceneName;
}

void EnterShopPopup::EnterLevel() {
  // If auto play takes over, the popup stays open and no scene is set.
  if (DebugView && DebugView->RunAutoPlay()) return AskAgain();
  // Has to precede Close, which also closes the wheel.
  BoosterWheel->TakeAlong(
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetLevelSelection().get());
  // Set before Close, because OnDisable and DidClose read it.
  _nextScene = KQConstants::LevelSceneName;
  PrepareMusic(AudioConstants::MUS_LEVEL_LOOP);
  Close();
}

void EnterShopPopup::Back() {
  // On the map the shop is left without a question.
  if (!IsInLevel()) return LeaveShop();
  AskAgain();
  // The popup may be gone when the warning is answered, so the callback holds a handle and checks
  // it.
  LevelPopups::OpenWarnLoseAllShopProgressPopup([self = Handle(this)] {
    if (self) self->LeaveShop();
  });
}

void EnterShopPopup::LeaveShop() {
  // On the map _nextScene stays empty, so the popup just closes. The progress is lost in both
  // cases.
  if (IsInLevel()) _nextScene = KQConstants::MapSceneName;
  ShopProgressProfile::LoseAllProgress();
  // Prevents taps on the scene while the popup is closing.
  BaseSceneTransitionController::BlockUi(AnimationDuration);
  Close();
}

void EnterShopPopup::Close() {
  BoosterWheel->Close();
  Popup::Close();
}

void EnterShopPopup::DidClose() {
  Popup::DidClose();
  if (!_nextScene.empty()) BaseSceneTransitionController::TransitionToScene(_nextScene, false);
}

void EnterShopPopup::Clean() {
  Popup::Clean();
  BoosterWheel->Clean();
  // Keeps OnEnable idle until Initialize sets a shop again.
  ShopNodeProfile = nullptr;
  if (DebugView) DebugView->Clean();
}

void EnterShopPopup::PrepareForTutorials() {
  if (CloseButton) CloseButton->Object().SetActive(false);
  if (DebugView) DebugView->Object().SetActive(false);
  EnterLevelButton->IsInteractable = false;
  BoosterWheel->PrepareForTutorials();
}

void EnterShopPopup::CleanupFromTutorials() {
  if (CloseButton) CloseButton->Object().SetActive(true);
  // Comes back only where debug views are shown, unlike the close button.
  if (DebugView) DebugView->Object().SetActive(DeviceInfo::ShowDebug());
  EnterLevelButton->IsInteractable = true;
  BoosterWheel->CleanUpFromTutorials();
}

Popup* MapPopups::GetEnterShopPopup(bool isLocked, std::shared_ptr<ShopNodeProfile> shop,
                                    std::shared_ptr<KQWorldProfile> world) {
  if (isLocked) return Make<ShopLockedPopup>("Meta2_ShopLockedPopup");
  return Make<EnterShopPopup>("Meta2_EnterLevelPopup", &EnterShopPopup::Initialize, shop, world);
}
