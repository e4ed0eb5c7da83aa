#include "ui/popups/level/ContinueGameBasePopup.h"

#include <algorithm>

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "liveops/store/StoreManager.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/TimedRewardId.h"
#include "presentation/views/LocalizedRichUiText.h"

void ContinueGameBasePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("PlayOnBtn", PlayOnBtn, FieldRule::Required);
  fields("CostLabel", CostLabel, FieldRule::Required);
  fields("PlayOnLabel", PlayOnLabel);
  fields("EndLevelLabel", EndLevelLabel);
  fields("LostRewardSlot", LostRewardSlot);
  fields("ExtraRewardContainer", ExtraRewardContainer);
  fields("ExtraRewardSlot", ExtraRewardSlot);
}

void ContinueGameBasePopup::OnStart() {
  OnAnswer(PlayOnBtn, [this] { PlayOn(); });
}

void ContinueGameBasePopup::Populate(Input input) {
  Configuration = std::move(input);
  if (!Configuration.Plus5MovesProduct) return OptOut();
  CostLabel->Text = Configuration.Plus5MovesProduct->GetCoinCostText();
  ShowLabels();
  ShowRewards();
}

void ContinueGameBasePopup::ShowLabels() {
  LocalizedRichUiText::Show(PlayOnLabel, "PLAY_ON");
  LocalizedRichUiText::Show(EndLevelLabel, "END_LEVEL");
  const auto visuals = ApplicationContext::Instance()->OutOfMovesManager;
  if (!visuals || !visuals->GetTriggers().IsSimplifiedUiEnabled) return;
  const auto replace = [](const Handle<Label>& label, const LocalizedText& text) {
    const std::string own = text.GetText();
    if (label && !own.empty()) label->Text = own;
  };
  replace(PlayOnLabel, visuals->GetTriggers().OptionalPlayOnText);
  replace(EndLevelLabel, visuals->GetTriggers().OptionalEndLevelText);
}

void ContinueGameBasePopup::ShowRewards() {
  const auto& extra = Configuration.Plus5MovesProduct->Rewards;
  if (ExtraRewardContainer) ExtraRewardContainer->SetActive(!extra.empty());
  if (ExtraRewardSlot) {
    ExtraRewardSlot->Object().SetActive(!extra.empty());
    if (!extra.empty()) ExtraRewardSlot->Populate(extra.front());
  }
  if (!LostRewardSlot) return;
  const PlayerManager& player = *ApplicationContext::Instance()->PlayerManager;
  const bool isUnlimited = player.TimedRewardInventoryModule.IsUnlimitedLivesActive();
  LostRewardSlot->Populate(
      {isUnlimited ? TimedRewardId{RewardIds::LivesUnrestricted, 0}.Export() : RewardIds::LivesBroken, 0});
}

void ContinueGameBasePopup::PlayOn() {
  StoreManager& store = *StoreManager::GetInstance();
  // Then the store says so, and the offer stays.
  if (!store.CanPlayerPayCoinsForProduct(*Configuration.Plus5MovesProduct)) AskAgain();
  store.PurchaseItem(
      Configuration.Plus5MovesProduct, SpendCoinEntryPointOptions::PostLevel,
      [self = Handle(this)](const auto&) {
        if (!self) return;
        self->ContinueGame();
        self->Close();
      },
      [self = Handle(this), &store](const auto&) {
        if (self) self->AskAgain();
        SafeInvoke(store.OpenCoinStore, OpenCoinStoreEntryPointOptions::OutOfMovesPlayOn);
      });
}

void ContinueGameBasePopup::ContinueGame() {
  const auto level = InputManager::Find<ContinueGameInputExtension>();
  if (!level) return;
  std::vector<std::string> boosters = {BoosterOptions::Moves};
  for (const RewardGrant& reward : Configuration.Plus5MovesProduct->Rewards) {
    if (std::ranges::count(BoosterOptions::PreGame(), reward.Id)) boosters.push_back(reward.Id);
  }
  level->ShouldContinueGame(true, std::move(boosters));
}

void ContinueGameBasePopup::DoNotContinueGame() {
  if (const auto level = InputManager::Find<ContinueGameInputExtension>())
    level->ShouldContinueGame(false, {});
}
