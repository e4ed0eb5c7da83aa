/*
 * Shows the boosters that come with a tutorial and grants them when the player claims or goes
 * back. Populate keeps the id, the amount and the callback, and fills the view. Claim then grants
 * the boosters, records the payment, runs the callback, saves and closes, in this order. Tutorial
 * must be set before Claim runs, because Populate doesn't set it and the payment id contains it.
 */
#include "ui/popups/general/ClaimBoosterTutorialPopup.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/popups/MissionPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/rewards/RewardIcon.h"

void ClaimBoosterTutorialPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ImageIcon", ImageIcon, FieldRule::Required);
  fields("AmountToRewardLabel", AmountToRewardLabel, FieldRule::Required);
  fields("DisplayName", DisplayName, FieldRule::Required);
  fields("Description", Description, FieldRule::Required);
  fields("ClaimButton", ClaimButton, FieldRule::Required);
}

void ClaimBoosterTutorialPopup::Populate(const std::string& boosterId, int amountGiven, bool includeFake,
                                         Action onClick) {
  _boosterId = boosterId;
  _amount = amountGiven;
  _onClick = std::move(onClick);
  // The additional booster only changes the display. With amountGiven 3 and includeFake set, the
  // label shows 4, but Claim grants the 3 kept in _amount.
  RefreshBoosterProduct(boosterId, amountGiven + (includeFake ? 1 : 0));
}

void ClaimBoosterTutorialPopup::RefreshBoosterProduct(const std::string& boosterId, int amountGiven) {
  ImageIcon->Sprite = GetRewardIcon(boosterId);
  AmountToRewardLabel->Text = std::to_string(amountGiven);
  DisplayName->Text = RewardablesContent::GetRewardName(boosterId, amountGiven);
  LocalizedRichUiText::Show(Description, "DISPLAY_CLAIM_" + boosterId);
}

void ClaimBoosterTutorialPopup::OnStart() {
  OnAnswer(ClaimButton, [this] { Claim(); });
}

void ClaimBoosterTutorialPopup::Claim() {
  // If a later step fails, the player can claim again, but must not get the boosters twice.
  if (const int amount = std::exchange(_amount, 0); amount > 0) {
    constexpr const char* source = CollectionSourceOptions::Tutorial;
    PlayerManager& player = Services::Need<PlayerManager>();
    GoodsRecords& payments = player.PlayerData().LiveOpsData.Payments;
    // The id combines source, tutorial and booster, so the same booster given by another tutorial
    // counts as a separate payment.
    const std::string id = fmt::format("{} {} {}", source, Tutorial, _boosterId);
    // Another device may have given the boosters since the popup opened. If both give them offline, the
    // payment counts once.
    if (!payments.Contains(id)) {
      player.BoosterInventoryModule.GiftBooster(_boosterId, source, amount);
      // Uses the id that was checked above. Without this record, a later claim for the same
      // tutorial would grant the boosters again.
      payments.AddPayment(id, {{_boosterId, amount}});
    }
  }
  // Must come before the save, so that what the callback records is saved with the boosters. The
  // member is emptied first, so a repeated claim doesn't run the callback again.
  SafeInvoke(std::exchange(_onClick, nullptr));
  // Saves the boosters together with the record that they were given.
  Services::Need<IPlayerSaving>().SaveNow();
  Close();
}

ClaimBoosterTutorialPopup* MissionPopups::OpenClaimBoostersTutorialPopup(const std::string& boosterId,
                                                                         int amountGiven, bool includeFake,
                                                                         Action onClick) {
  return Open<ClaimBoosterTutorialPopup>("BoosterClaimPopup", &ClaimBoosterTutorialPopup::Populate, boosterId,
                                         amountGiven, includeFake, std::move(onClick));
}
