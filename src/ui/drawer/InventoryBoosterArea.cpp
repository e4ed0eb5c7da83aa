/*
 * Shows a booster in one of three states: locked, unlimited for a while, or normal with its
 * amount. Populate sets the booster and Refresh must follow it to read the lock and the stock.
 * Redraw turns the state into visible parts. Between refreshes, OnFrame follows the timer and
 * redraws when the unlimited period starts or ends.
 */
#include "ui/drawer/InventoryBoosterArea.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "presentation/views/ToolTip.h"

void InventoryBoosterArea::Describe(Fields& fields) {
  fields("AddButton", AddButton, FieldRule::Required);
  fields("Background", Background, FieldRule::Required);
  fields("UnselectedBackgroundIcon", UnselectedBackgroundIcon);
  fields("LockedBackgroundIcon", LockedBackgroundIcon);
  fields("GeneralIcon", GeneralIcon, FieldRule::Required);
  fields("InfinityIcon", InfinityIcon, FieldRule::Required);
  fields("LockedContainer", LockedContainer, FieldRule::Required);
  fields("LockedToolTip", LockedToolTip, FieldRule::Required);
  fields("InfiniteUseContainer", InfiniteUseContainer, FieldRule::Required);
  fields("InfiniteUseTimerLabel", InfiniteUseTimerLabel, FieldRule::Required);
  fields("NormalUseContainer", NormalUseContainer, FieldRule::Required);
  fields("BuyIcon", BuyIcon, FieldRule::Required);
  fields("AmountLabel", AmountLabel, FieldRule::Required);
}

void InventoryBoosterArea::OnCreate() {
  AddButton->Clicked.ListenForever([this] { AttemptClick(); });
}

void InventoryBoosterArea::Populate(const std::string& boosterId, std::shared_ptr<Sprite> icon,
                                    std::function<void()> onClick) {
  BoosterIdentifier = boosterId;
  GeneralIcon->Sprite = InfinityIcon->Sprite = std::move(icon);
  OnClick = std::move(onClick);
}

void InventoryBoosterArea::Refresh() {
  PlayerManager& player = Services::Need<PlayerManager>();
  // Must be set before Redraw, which reads it to choose the state.
  _isLocked = Services::Need<RewardableItemSettings>().IsLocked(BoosterIdentifier);
  AmountLabel->Text = SpaceNumberFormatter::DisplayInBadge(
      player.BoosterInventoryModule.GetBoosterInventoryAmount(BoosterIdentifier));
  Redraw(player.TimedRewardInventoryModule.IsUnlimitedItemActive(BoosterIdentifier));
}

void InventoryBoosterArea::Redraw(bool isInfiniteUse) {
  _isInfiniteUseMode = isInfiniteUse;
  // The lock takes precedence: a locked booster with an active unlimited reward still shows as
  // locked, since both values are false then.
  const bool isInfinite = !_isLocked && isInfiniteUse, isNormal = !_isLocked && !isInfiniteUse;
  LockedContainer->SetActive(_isLocked);
  Background->Object().SetActive(!isInfinite);
  Background->Sprite = _isLocked ? LockedBackgroundIcon : UnselectedBackgroundIcon;
  InfinityIcon->Object().SetActive(isInfinite);
  InfiniteUseContainer->SetActive(isInfinite);
  GeneralIcon->Object().SetActive(isNormal);
  NormalUseContainer->SetActive(isNormal);
  BuyIcon->SetActive(isNormal);
  // A locked area stays clickable, so that AttemptClick can explain the lock. During unlimited use
  // there is nothing to buy.
  AddButton->IsInteractable = !isInfinite;
}

void InventoryBoosterArea::AttemptClick() {
  if (!_isLocked) {
    if (OnClick) OnClick();
    return;
  }
  const int level = Services::Need<RewardableItemSettings>().GetLevelUnlockForBooster(BoosterIdentifier);
  // Level 12 gives the localized REACH_LEVEL text followed by a space and 12. Below 1 there is no
  // level to name, so the text is empty.
  LockedToolTip->DisplayTriggered(
      level < 1 ? "" : LocalizationManager::Instance->Localize("REACH_LEVEL") + " " + std::to_string(level));
}

void InventoryBoosterArea::OnFrame() {
  // Before Populate there is no booster to look up, and a locked one shows no timer.
  if (_isLocked || BoosterIdentifier.empty()) return;
  auto& rewards = Services::Need<PlayerManager>().TimedRewardInventoryModule;
  const std::string timeLeft = rewards.TimeLeftForActiveReward(BoosterIdentifier);
  // True when the display and the timer disagree. Time left in normal mode compares false with
  // false and switches to unlimited; no time left in unlimited mode compares true with true and
  // switches back. Redraw stores the new mode, so this happens once per change and not on each
  // frame.
  if (timeLeft.empty() == _isInfiniteUseMode) Redraw(!timeLeft.empty());
  InfiniteUseTimerLabel->Text = timeLeft;
}
