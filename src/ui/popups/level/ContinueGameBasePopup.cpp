/*
 * Runs the offer of extra moves that its derived popups present. Populate stores the configuration
 * and fills in price, texts and rewards; PlayOn then starts the purchase, and only a completed one
 * goes on to ContinueGame, which answers the level. These steps share Configuration and rely on
 * its product being set.
 */
#include "ui/popups/level/ContinueGameBasePopup.h"

#include <algorithm>

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/TimedRewardId.h"
#include "meta/store/Product.h"
#include "presentation/views/LocalizedRichUiText.h"

namespace {

bool AreLivesUnlimited() {
  return Services::Need<PlayerManager>().TimedRewardInventoryModule.IsUnlimitedLivesActive();
}

}  // namespace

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
  // Price and rewards come from the product, so nothing below may run without it. OptOut has
  // already been called when this returns, which is why overriding methods check the product
  // again.
  if (!Configuration.Plus5MovesProduct) return OptOut();
  CostLabel->Text = Configuration.Plus5MovesProduct->GetCoinCostText();
  ShowLabels();
  ShowRewards();
}

void ContinueGameBasePopup::ShowLabels() {
  LocalizedRichUiText::Show(PlayOnLabel, "PLAY_ON");
  LocalizedRichUiText::Show(EndLevelLabel, "END_LEVEL");
  const auto& visuals = Services::Need<OutOfMovesControlsManager>().GetTriggers();
  if (!visuals.IsSimplifiedUiEnabled) return;
  const auto replace = [](const Handle<Label>& label, const LocalizedText& text) {
    const std::string own = text.GetText();
    // A missing label or an empty text keeps the localized default.
    if (!label || own.empty()) return;
    // Would show the default text again in its first frame.
    if (auto* localized = label->GetComponent<LocalizedRichUiText>()) localized->SetEnabled(false);
    label->Text = own;
  };
  replace(PlayOnLabel, visuals.OptionalPlayOnText);
  replace(EndLevelLabel, visuals.OptionalEndLevelText);
}

void ContinueGameBasePopup::ShowRewards() {
  const auto& extra = Configuration.Plus5MovesProduct->Rewards;
  if (ExtraRewardContainer) ExtraRewardContainer->SetActive(!extra.empty());
  if (ExtraRewardSlot) {
    ExtraRewardSlot->Object().SetActive(!extra.empty());
    if (!extra.empty()) ExtraRewardSlot->Populate(extra.front());
  }
  ShowLostLife();
}

void ContinueGameBasePopup::ShowLostLife() {
  if (!LostRewardSlot) return;
  // Remembers which symbol is on display. Once unlimited lives end, the refresh from OnFrame sets
  // this to false, so the slot is filled again just once.
  _isUnlimited = AreLivesUnlimited();
  LostRewardSlot->Populate({_isUnlimited
                                ? TimedReward::GenerateTimedRewardIdentifier(RewardIds::LivesUnrestricted, 0)
                                : RewardIds::LivesBroken,
                            0});
}

void ContinueGameBasePopup::OnFrame() {
  // Unlimited lives may end while the offer is open.
  if (_isUnlimited && !AreLivesUnlimited()) ShowLostLife();
}

void ContinueGameBasePopup::PlayOn() {
  IStoreUIController::Buy(Configuration.Plus5MovesProduct, SpendCoinEntryPointOptions::PostLevel,
                          [self = Handle(this)](PurchaseOutcome outcome) {
                            // The outcome may arrive after the popup is gone.
                            if (!self) return;
                            // Unless the player has bought the moves, the offer can still be answered.
                            if (outcome == PurchaseOutcome::Bought) {
                              // The order matters: OutOfMovesPopup notes the purchase in
                              // ContinueGame, and its Close would otherwise decline the offer that
                              // was just paid for.
                              self->ContinueGame();
                              return self->Close();
                            }
                            self->AskAgain();
                            if (outcome == PurchaseOutcome::Failed) {
                              Services::Need<IStoreUIController>().OpenCoinStore(
                                  OpenCoinStoreEntryPointOptions::OutOfMovesPlayOn);
                            }
                          });
}

void ContinueGameBasePopup::ContinueGame() {
  const auto level = InputManager::Find<ContinueGameInputExtension>();
  // Leaves before any booster is consumed if no level can take them.
  if (!level) return;
  // The moves come first, followed by each pre-game booster that could be consumed. If the product
  // grants two such boosters and one can't be consumed, the list has two entries.
  std::vector<std::string> boosters = {BoosterOptions::Moves};
  auto& inventory = Services::Need<PlayerManager>().BoosterInventoryModule;
  for (const RewardGrant& reward : Configuration.Plus5MovesProduct->Rewards) {
    if (!std::ranges::count(BoosterOptions::PreGame(), reward.Id)) continue;
    // The purchase has added the booster to the inventory.
    if (inventory.ConsumeBooster(reward.Id)) boosters.push_back(reward.Id);
  }
  level->ShouldContinueGame(true, std::move(boosters));
}

// Static, so that it can be handed on as an action that still works after the popup is gone.
void ContinueGameBasePopup::DoNotContinueGame() {
  if (const auto level = InputManager::Find<ContinueGameInputExtension>())
    level->ShouldContinueGame(false, {});
}
