/*
 * Turns the toggle of one booster into selection requests to the level and shows the stock, the
 * free period or a lock. A press passes through `ToggleBooster` and `AttemptSelectionOfBooster`,
 * which either sends the request or opens the purchase popup. `Selected` changes only when
 * `Select` or `Deselect` is called, while `DidSendSelection` tells whether turning the toggle off
 * still has to send something to the level. `OnFrame` polls the player's stock and free time, so
 * changes made elsewhere show up without a notification. `Initialize` has to come first, because
 * the other methods rely on the player and the bar it stores.
 */
#include "level/view/hud/MidGameBoosterView.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/values/NormalNumberFormatter.h"
#include "level/view/hud/IBoosterAttentionEffectsController.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/StorePopups.h"

namespace {

// Returns false if no selection input is registered at the moment or if it turns the request down.
bool SendSelection(const std::string& boosterId) {
  const auto input = InputManager::Find<MidGameBoosterSelectionInputExtension>();
  return input && input->SendMidGameBoosterSelection(boosterId);
}

}  // namespace

void MidGameBoosterView::Describe(Fields& fields) {
  fields("Icon", Icon, FieldRule::Required);
  fields("Btn", Btn, FieldRule::Required);
  fields("AddMoreImage", AddMoreImage, FieldRule::Required);
  fields("LockIcon", LockIcon, FieldRule::Required);
  fields("UnlockLbl", UnlockLbl);
  fields("AmountLbl", AmountLbl, FieldRule::Required);
  fields("NormalContainer", NormalContainer, FieldRule::Required);
  fields("NormalBackground", NormalBackground, FieldRule::Required);
  fields("InfiniteUseContainer", InfiniteUseContainer, FieldRule::Required);
  fields("InfiniteUseBackground", InfiniteUseBackground, FieldRule::Required);
  fields("InfiniteUseTimerLabel", InfiniteUseTimerLabel, FieldRule::Required);
  fields("ActivationEffectById", ActivationEffectById);
  fields("EffectsAnimator", EffectsAnimator);
  fields("AmountIncreaseAnimator", AmountIncreaseAnimator);
  fields("AmountIncreaseVFXDelay", AmountIncreaseVFXDelay);
}

// `Id`, `_player` and `_isLocked` are set before the containers are switched, because `IsFreeNow`
// and `RefreshInventory` read them.
void MidGameBoosterView::Initialize(const std::string& id, std::shared_ptr<Sprite> icon,
                                    PlayerManager& player, bool isLocked,
                                    IBoosterAttentionEffectsController& bar) {
  Id = id;
  _player = &player;
  _isLocked = isLocked;
  _bar = &bar;
  Icon->Sprite = isLocked ? LockIcon : std::move(icon);
  // A locked button keeps the normal look even during a free period.
  SetNormalOrInfiniteUseItemsActive(isLocked || !IsFreeNow());
  if (isLocked) {
    // `RefreshInventory` and `OnFrame` return early for a locked button, so nothing shows these
    // two objects again.
    AddMoreImage->Object().SetActive(false);
    AmountLbl->Object().Parent()->SetActive(false);
  } else {
    // Only unlocked buttons listen to their toggle, so pressing a locked one sends no request and
    // opens no popup.
    _toggles = Btn->Changed.Listen([this](bool isOn) { ToggleBooster(isOn); });
  }
}

void MidGameBoosterView::ShowUnlock(const std::string& text) {
  if (!UnlockLbl) return;
  UnlockLbl->Text = text;
  UnlockLbl->Object().Parent()->SetActive(!text.empty());
}

bool MidGameBoosterView::IsFreeNow() const {
  return _player->TimedRewardInventoryModule.IsUnlimitedItemActive(Id);
}

// Keeps the normal and the infinite-use objects mutually exclusive. The timer text is cleared so
// that no old time is visible until `OnFrame` writes the current one.
void MidGameBoosterView::SetNormalOrInfiniteUseItemsActive(bool isNormal) {
  _isUnlimitedActive = !isNormal;
  NormalContainer->SetActive(isNormal);
  NormalBackground->SetActive(isNormal);
  InfiniteUseContainer->SetActive(!isNormal);
  InfiniteUseBackground->SetActive(!isNormal);
  if (isNormal) {
    RefreshInventory();
  } else {
    InfiniteUseTimerLabel->Text.clear();
  }
}

// A booster lent by a tutorial counts as one more: with an empty stock the button shows 1 instead
// of `AddMoreImage`. Comparing with `_lastAmount` keeps the call in every frame cheap. It starts
// at -1, so that even a first amount of 0 gets displayed.
void MidGameBoosterView::RefreshInventory() {
  if (_isLocked) return;
  const int amount =
      _player->BoosterInventoryModule.GetBoosterInventoryAmount(Id) + (_hasTutorialInventory ? 1 : 0);
  if (amount != _lastAmount) SetInventory(amount);
}

void MidGameBoosterView::SetInventory(int amount) {
  _lastAmount = amount;
  AddMoreImage->Object().SetActive(amount < 1);
  AmountLbl->Object().Parent()->SetActive(amount >= 1);
  AmountLbl->Text = SpaceNumberFormatter::DisplayInBadge(amount);
}

void MidGameBoosterView::OnFrame() {
  // The button can be active before `Initialize` has given it a player.
  if (!_player || _isLocked) return;
  RefreshInventory();
  const std::string timeLeft = _player->TimedRewardInventoryModule.TimeLeftForActiveReward(Id);
  if (!timeLeft.empty()) {
    if (!_isUnlimitedActive) SetNormalOrInfiniteUseItemsActive(false);
    InfiniteUseTimerLabel->Text = timeLeft;
  } else if (_isUnlimitedActive && _isSelectionFree) {
    InfiniteUseTimerLabel->Text = "0:00";
  } else if (_isUnlimitedActive) {
    SetNormalOrInfiniteUseItemsActive(true);
  }
}

void MidGameBoosterView::SetInteractable(bool isInteractable) {
  Btn->IsInteractable = isInteractable && !_isLocked;
  // A toggle that is on without `Selected` has not been confirmed by the level. Only this state is
  // reset here; a confirmed selection stays.
  if (isInteractable || Selected || !Btn->IsOn()) return;
  // Clears `DidSendSelection` first, so that turning the toggle off doesn't send another request
  // through `ToggleBooster`.
  UsedBooster();
  Btn->SetOn(false);
}

// Runs for presses and also when `Select`, `Deselect` or `SetInteractable` changes the toggle.
// Turning it off drops the free use, so `UsedBooster` has to be called before that if its result
// matters.
void MidGameBoosterView::ToggleBooster(bool isOn) {
  if (isOn) return AttemptSelectionOfBooster();
  _isSelectionFree = false;
  if (_bar) _bar->StartAllBoosterAttentionEffectsForLevel();
  // The flag is cleared before the request goes out, so one selection is taken back only once.
  if (std::exchange(DidSendSelection, false)) SendSelection("");
}

void MidGameBoosterView::AttemptSelectionOfBooster() {
  if (!_bar) return;
  _bar->StopAllBoosterAttentionEffectsForLevel();
  // The level has already selected the booster, so no request is needed.
  if (DidSendSelection) return;
  // Uses the displayed state instead of asking for the free period again, so the player gets what
  // the button shows.
  const bool isAvailable = _isUnlimitedActive || _playerRequiredTutorialIsActive ||
                           _player->BoosterInventoryModule.IsBoosterAvailableForSelection(Id);
  if (!isAvailable) {
    OfferMore();
    // Turns this toggle off again, together with those of the other boosters.
    return _bar->DeselectAll();
  }
  // Remembered at the moment of selection: a booster chosen with two seconds left stays free even
  // if it is used ten seconds later.
  _isSelectionFree = _isUnlimitedActive;
  // The booster selected before must forget its request. Otherwise its toggle, going off when the
  // level confirms this one, would send a request that cancels the new selection.
  _bar->ClearSends();
  DidSendSelection = SendSelection(Id);
}

// The popup can outlive the button and the bar, so the callbacks hold handles and test them before
// use. Both callbacks restart the attention effects.
void MidGameBoosterView::OfferMore() {
  if (EffectsAnimator) EffectsAnimator->Play("Pressed");
  const auto startEffects = [bar = _bar] {
    if (bar) bar->StartAllBoosterAttentionEffectsForLevel();
  };
  StorePopups::OpenBoosterPurchasePopup(
      Id, SpendCoinEntryPointOptions::InLevel,
      [self = Handle(this), startEffects] {
        if (self) self->CelebrateIncrease();
        startEffects();
      },
      startEffects);
}

void MidGameBoosterView::CelebrateIncrease() {
  Delay(
      [this] {
        BaseAudioManager::PlayAudio("ui_booster_in-game-increment");
        if (AmountIncreaseAnimator) AmountIncreaseAnimator->Play("AmountBurst");
        RefreshInventory();
      },
      AmountIncreaseVFXDelay);
}

// Callers update `Selected` first, because it decides whether the effect is switched on or off.
// Boosters without an entry in `ActivationEffectById` only play the animation.
void MidGameBoosterView::ShowSelection(const char* state) {
  if (EffectsAnimator) EffectsAnimator->Play(state);
  if (const auto effect = ActivationEffectById.Get(Id)) effect->SetActive(Selected);
}

// The animation plays only on a real change, so repeated calls don't restart it.
void MidGameBoosterView::Select() {
  const bool wasSelected = std::exchange(Selected, true);
  Btn->SetOn(true);
  if (!wasSelected) ShowSelection("BoosterToggleOn");
}

void MidGameBoosterView::Deselect() {
  const bool wasSelected = std::exchange(Selected, false);
  // Also done for a button that wasn't selected, because its toggle may be on after a press that
  // led to no selection.
  Btn->SetOn(false);
  if (wasSelected) ShowSelection("BoosterToggleOff");
}

// Ends the pending request and the free use together, so a second call returns false. `Selected`
// and the toggle stay as they are.
bool MidGameBoosterView::UsedBooster() {
  DidSendSelection = false;
  return std::exchange(_isSelectionFree, false);
}

// Selected buttons are left out because the hint shares `EffectsAnimator` with the selection and
// would replace its animation.
void MidGameBoosterView::StartAttentionEffect() {
  if (!Selected && !_isLocked && EffectsAnimator) EffectsAnimator->Play("Booster_5MoveHint");
}

void MidGameBoosterView::StopAttentionEffect() {
  if (!Selected && !_isLocked && EffectsAnimator) EffectsAnimator->Play("Normal");
}

// The flag lets `AttemptSelectionOfBooster` accept the booster without stock, while the lent item
// only raises the displayed number.
void MidGameBoosterView::SetPlayerRequiredTutorialIsActive(bool isActive) {
  _playerRequiredTutorialIsActive = isActive;
  SetTutorialInventory(isActive);
}

void MidGameBoosterView::SetTutorialInventory(bool isLent) {
  _hasTutorialInventory = isLent;
  RefreshInventory();
}
