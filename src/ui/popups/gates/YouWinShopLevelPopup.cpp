/*
 * Shows the result of a won shop level and sends the player onward. Populate stores the shop and
 * works out whether it is completed. OnEnable uses both for the progress animation and the music,
 * and Back uses them to choose the next step. A waiting completion reward comes first and then
 * leads to the map. Without one, a completed shop leads straight to the map and an unfinished one
 * to the entry popup for its next level.
 */
#include "ui/popups/gates/YouWinShopLevelPopup.h"

#include "context/KQConstants.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/LevelEndPopups.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/popups/gates/ShopProgressBarPopupComponentView.h"

namespace {

void GoToMap() {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}

}  // namespace

void YouWinShopLevelPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ShopTitleText", ShopTitleText, FieldRule::Required);
  fields("ShopFlavorText", ShopFlavorText, FieldRule::Required);
  fields("YourScore", YourScore, FieldRule::Required);
  fields("NextBtn", NextBtn, FieldRule::Required);
  fields("ProgressBar", ProgressBar, FieldRule::Required);
}

void YouWinShopLevelPopup::Populate(std::shared_ptr<ShopNodeProfile> shop, int score) {
  _shop = std::move(shop);
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetMainSagaMapProgressProfile();
  // Without a saga map profile, the shop counts as not completed.
  _isShopCompleted = progress && progress->IsShopCompleted(*_shop);
  // This number selects the texts: with 2 defeated levels, the title key is SHOP_WIN_TITLE_2. A
  // completed shop uses the maximum instead of the current count.
  const int defeated =
      _isShopCompleted ? ShopProgressProfile::MaxNumberLevels : ShopProgressProfile::NumberOfDefeatedLevels();
  YourScore->Text = SpaceNumberFormatter::DisplayInt(score, "n0");
  ProgressBar->SetMysteryBoxImage(*_shop);
  LocalizationManager& texts = *LocalizationManager::Instance;
  ShopTitleText->Text = texts.Localize("SHOP_WIN_TITLE_" + std::to_string(defeated));
  ShopFlavorText->Text = texts.Localize("SHOP_WIN_FLAVOR_" + std::to_string(defeated));
}

void YouWinShopLevelPopup::OnStart() {
  OnAnswer(NextBtn, [this] { Back(); });
}

void YouWinShopLevelPopup::OnEnable() {
  // There is no shop before Populate or after Clean, so there is nothing to animate and no theme
  // to look up.
  if (!_shop) return;
  // Delayed, because the progress bar's animator is enabled after this popup and then starts in its default
  // state.
  Delay(
      [this] {
        ProgressBar->PlayProgressBarAdvancement(_isShopCompleted ? ShopProgressProfile::MaxNumberLevels : 1,
                                                false);
      },
      0);
  const std::string theme = Services::Need<UniverseAccessor>().GetManager().GetThemeOf(_shop.get());
  // A shop without a theme passes an empty name, not the bare prefix. The last argument lends this
  // popup's Delay to the audio code for its timed steps.
  AudioManager::StartYouWinPopupMusic(
      theme.empty() ? "" : AudioConstants::MUS_MAP_LOOP_PER + theme, KQConstants::MapMusicDelayTime,
      [this](Action action, float seconds) { Delay(std::move(action), seconds); });
}

void YouWinShopLevelPopup::Back() {
  Close();
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  // Must be read before the removal below, because the choice of the next step depends on it.
  const MysteryBoxRewardResultPtr box = boxes->GetCompletionReward();
  boxes->RemoveCompletionReward();
  if (box) {
    // A reward takes precedence over the completed state. GoToMap is handed on as an action, so
    // the scene change isn't started here.
    RewardPopups::OpenMysteryBoxOpenPopup(box, GoToMap);
  } else if (_isShopCompleted) {
    GoToMap();
  } else {
    EnterNextShopLevel();
  }
}

void YouWinShopLevelPopup::EnterNextShopLevel() {
  Popup* entry = MapPopups::GetEnterShopPopup(false, _shop, nullptr);
  // Without an entry popup, the map is the way out. Otherwise the player would stay in the
  // finished level.
  if (!entry) return GoToMap();
  // The tutorial gets the first chance to use the entry popup. It is shown directly only if no
  // tutorial was triggered.
  if (!TutorialViewManager::AttemptToTriggerTutorial(
          {TutorialTriggerPoints::OpenPopup, TutorialConceptOptions::ShopEnterSecondLevelTutorial, entry})) {
    PopupOpenings::Show(entry, false);
  }
  // Runs whether or not a tutorial was triggered, but not after the fallback to the map above.
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
}

void YouWinShopLevelPopup::Clean() {
  Popup::Clean();
  // Releases this popup's share of the shop. OnEnable then does nothing until Populate sets
  // another one.
  _shop = nullptr;
}

Popup* LevelEndPopups::OpenWonShopLevelPopup(std::shared_ptr<ShopNodeProfile> shop, int score) {
  return Open<YouWinShopLevelPopup>("Meta2_YouWinPopup", &YouWinShopLevelPopup::Populate, std::move(shop),
                                    score);
}
