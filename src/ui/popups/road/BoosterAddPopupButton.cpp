/*
 * Shows one booster before a level and keeps its look in step with stock, selection and unlimited
 * use. Initialize has to come before any refresh, since refreshing needs the modules. The public
 * Refresh stores the selection and the stock, then calls the private one, which derives from them
 * what is visible. OnFrame switches the look when unlimited use starts or ends, and taps reach the
 * owner through OnClick.
 */
#include "ui/popups/road/BoosterAddPopupButton.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/views/ToolTip.h"
#include "ui/rewards/RewardIcon.h"

void BoosterAddPopupButton::Describe(Fields& fields) {
  fields("Btn", Btn, FieldRule::Required);
  fields("BuyIcon", BuyIcon, FieldRule::Required);
  fields("AmountAvailableArea", AmountAvailableArea, FieldRule::Required);
  fields("AmountAvailableLbl", AmountAvailableLbl, FieldRule::Required);
  fields("Background", Background, FieldRule::Required);
  fields("SelectedBackgroundIcon", SelectedBackgroundIcon);
  fields("UnselectedBackgroundIcon", UnselectedBackgroundIcon);
  fields("LockedBackgroundIcon", LockedBackgroundIcon);
  fields("GeneralIcon", GeneralIcon, FieldRule::Required);
  fields("LockContainer", LockContainer, FieldRule::Required);
  fields("LockedToolTip", LockedToolTip, FieldRule::Required);
  fields("LockedLbl", LockedLbl);
  fields("InfiniteUseContainer", InfiniteUseContainer, FieldRule::Required);
  fields("InfiniteUseTimerLabel", InfiniteUseTimerLabel, FieldRule::Required);
  fields("InfinityIcon", InfinityIcon, FieldRule::Required);
  fields("PreSelectedVfxObject", PreSelectedVfxObject, FieldRule::Required);
}

void BoosterAddPopupButton::Initialize(BoosterDisplayConfiguration data, BoosterInventoryModule& boosters,
                                       std::function<void()> onClick,
                                       TimedRewardInventoryModule& timedRewards) {
  Config = std::move(data);
  OnClick = std::move(onClick);
  _boosters = &boosters;
  _timedRewards = &timedRewards;
  GeneralIcon->Sprite = InfinityIcon->Sprite = GetRewardIcon(Config.Icon);
  if (LockedLbl) LockedLbl->Text = Config.LockedText;
  _clicks = Btn->Clicked.Listen([this] { AttemptClick(); });
  Refresh(false, boosters.GetBoosterInventoryAmount(Config.Id));
}

void BoosterAddPopupButton::Refresh(bool shouldSelect, int inventory) {
  // While a tutorial is active, a stock of 0 is displayed as 1, so the amount appears instead of
  // the buy icon. The tutorial flag takes effect at the next call, because setting it doesn't
  // refresh the button.
  Inventory = inventory + (_tutorialIsActive ? 1 : 0);
  IsSelected = shouldSelect;
  Refresh(_timedRewards->IsUnlimitedItemActive(Config.Id));
}

void BoosterAddPopupButton::Refresh(bool isInfiniteUseMode) {
  IsInfiniteUse = isInfiniteUseMode;
  Btn->IsInteractable = !IsInfiniteUse;
  // Locked, free and usual exclude each other, and a lock takes precedence over unlimited use.
  const bool isFree = IsInfiniteUse && !IsLocked();
  const bool isUsual = !IsInfiniteUse && !IsLocked();
  LockContainer->SetActive(IsLocked());
  InfiniteUseContainer->SetActive(isFree);
  InfinityIcon->Object().SetActive(isFree);
  GeneralIcon->Object().SetActive(isUsual);
  Background->Object().SetActive(!isFree);
  // A usual button shows one of three things: the effect if it is selected, otherwise the amount
  // for a stock of 3, say, or the buy icon for a stock of 0.
  PreSelectedVfxObject->SetActive(isUsual && IsSelected);
  AmountAvailableArea->SetActive(isUsual && !IsSelected && Inventory > 0);
  BuyIcon->Object().SetActive(isUsual && !IsSelected && Inventory < 1);
  AmountAvailableLbl->Text = SpaceNumberFormatter::DisplayInBadge(Inventory);
  Background->Sprite = IsLocked()   ? LockedBackgroundIcon
                       : IsSelected ? SelectedBackgroundIcon
                                    : UnselectedBackgroundIcon;
  // Unlimited use selects the booster without a tap. This runs on each refresh in that state, not
  // just on the first.
  if (isFree) _boosters->SelectBoosterForInfiniteUse(Config.Id);
}

void BoosterAddPopupButton::OnFrame() {
  // Frames can arrive before Initialize has set the modules.
  if (!_boosters || IsLocked()) return;
  const std::string timeLeft = _timedRewards->TimeLeftForActiveReward(Config.Id);
  if (!timeLeft.empty()) {
    // Refreshes just when unlimited use begins, while the label below is updated on each frame.
    if (!IsInfiniteUse) Refresh(true);
    InfiniteUseTimerLabel->Text = timeLeft;
  } else if (IsInfiniteUse) {
    // Unlimited use made this selection, so it ends with it. Otherwise the booster would stay
    // selected without the player having chosen it.
    _boosters->DeselectBooster(Config.Id);
    Refresh(false, _boosters->GetBoosterInventoryAmount(Config.Id));
  }
}

void BoosterAddPopupButton::AttemptClick() {
  // Btn isn't interactable during unlimited use, but this method is public and can be called
  // without a tap.
  if (IsInfiniteUse) return;
  if (IsLocked()) return LockedToolTip->DisplayTriggered(Config.LockedText);
  SafeInvoke(OnClick);
}

void BoosterAddPopupButton::PreSelectAndRefreshInventory(int inventoryAmount) {
  BaseAudioManager::PlayAudio("ui_booster_panel-increment");
  // Expects the whole stock after the purchase and not the amount bought, because Refresh replaces
  // the displayed number.
  Refresh(true, inventoryAmount);
}
