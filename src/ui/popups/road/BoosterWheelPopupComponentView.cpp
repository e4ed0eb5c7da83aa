/*
 * Builds a row of booster buttons from a template and lets the player mark boosters to take into
 * the next level. OfferForLevel works out the offer and hands it to Initialize, taps go through
 * AttemptSelectionOfBooster, and TakeAlong consumes the selection and adds the ids to the level.
 * The selection is kept in the inventory module, so buttons only mirror it and need a refresh
 * after a change. Close ends selecting but leaves the buttons in place, while Clean also destroys
 * them. While the tutorial flag is set, consumption skips the inventory and yields only the
 * tutorial's booster.
 */
#include "ui/popups/road/BoosterWheelPopupComponentView.h"

#include <algorithm>

#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "meta/catalogue/LevelBoosterLocks.h"
#include "meta/catalogue/UniverseSelector.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/rewards/PlayerBoosterProgress.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/StorePopups.h"

namespace {
const Logger logger("BoosterWheelPopupComponentView");
}

void BoosterWheelPopupComponentView::Describe(Fields& fields) {
  fields("ExampleBoosterView", ExampleBoosterView, FieldRule::Required);
  fields("Panel", Panel);
  fields("Window", Window);
}

void BoosterWheelPopupComponentView::Initialize(const std::vector<BoosterDisplayConfiguration>& boosters,
                                                BoosterInventoryModule& inventory,
                                                TimedRewardInventoryModule& timedRewards) {
  logger.Debug("Initialize the Booster Area on Enter Level Popup");
  // Runs while _boosters still points to the previous inventory, because Close clears the
  // selection there. It also resets _isOpen, so the flag can only be set afterwards.
  Clean();
  _boosters = &inventory;
  _timedRewards = &timedRewards;
  // Only boosters that are visibly selected may be used up.
  _boosters->ClearSelections();
  _isOpen = true;
  for (const BoosterDisplayConfiguration& booster : boosters) {
    EngineObject& made = GetEngine().Clone(ExampleBoosterView->Object(), &Object());
    auto* button = made.GetComponent<BoosterAddPopupButton>();
    // Reads the button's state at the time of the tap, so one action both selects and deselects.
    // The id is copied because OfferForLevel's configurations are gone once it returns.
    const auto flip = [this, button, id = booster.Id] { AttemptSelectionOfBooster(id, !button->IsSelected); };
    button->Initialize(booster, inventory, flip, timedRewards);
    made.SetActive(true);
    AvailableBoosters.push_back(button);
  }
}

void BoosterWheelPopupComponentView::OfferForLevel(const NodeProfile* node, const KQMiniLevelProfile* level) {
  PlayerManager& player = Services::Need<PlayerManager>();
  player.BoosterInventoryModule.GiveBackUnused();
  const PlayerBoosterProgress progress(player);
  const BoosterUnlockRequirementsAccessor locks(progress);
  std::vector<BoosterDisplayConfiguration> boosters = GetPreBoostersOnOffer(locks, node, level);
  // Lifts the lock of boosters with an active unlimited reward. Those in the level's
  // LockedPreBoosters keep the state they came with, even while the reward runs.
  for (BoosterDisplayConfiguration& booster : boosters) {
    // Events can give a booster for free before the player has unlocked it.
    if (player.TimedRewardInventoryModule.IsUnlimitedItemActive(booster.Id) &&
        !std::ranges::count(level->LockedPreBoosters, booster.Id)) {
      booster.IsLocked = false;
    }
  }
  Initialize(boosters, player.BoosterInventoryModule, player.TimedRewardInventoryModule);
  // Must follow Initialize, which fills AvailableBoosters. Without any buttons any_of is false, so
  // an empty offer hides the panel just like a fully locked one.
  ShowPanel(std::ranges::any_of(AvailableBoosters, [](const auto& button) { return !button->IsLocked(); }));
}

void BoosterWheelPopupComponentView::ShowPanel(bool isShown) {
  // The window is resized relative to its current size, so this must happen only when the panel
  // really switches. With a panel of 200 and a window of 900, hiding gives 700 and showing gives
  // 900 again; hiding twice would otherwise give 500.
  if (!Panel || Panel->Object().IsSelfActive() == isShown) return;
  Panel->Object().SetActive(isShown);
  if (!Window) return;
  const float height = Panel->Size().Y;
  Window->SetSize(Window->Size() + Vec2{0, isShown ? height : -height});
}

void BoosterWheelPopupComponentView::TakeAlong(const LevelSelection* selection) {
  const std::vector<std::string> boosters = AttemptConsumptionOfSelectedBoosters();
  auto* additions = selection ? dynamic_cast<KQLevelAdditions*>(selection->Additions.get()) : nullptr;
  if (!additions) return;
  auto& included = additions->IncludedPreBoosters;
  // Appends, so boosters already included for the level are kept.
  included.insert(included.end(), boosters.begin(), boosters.end());
}

void BoosterWheelPopupComponentView::AttemptSelectionOfBooster(const std::string& id, bool shouldSelect) {
  BoosterAddPopupButton* button = GetBoosterButton(id);
  // Ignores taps after Close and ids without a button. An open row has been through Initialize, so
  // _boosters needs no check below.
  if (!button || !_isOpen) return;
  if (!shouldSelect) {
    if (!_boosters->DeselectBooster(id)) return;
  } else if (!_tutorialIsActive && !_boosters->SelectBooster(id)) {
    return OfferToBuy(id);
  }
  BaseAudioManager::PlayAudio(shouldSelect ? AudioConstants::UI_PRE_BOOSTER_ON
                                           : AudioConstants::UI_PRE_BOOSTER_OFF);
  button->Refresh(shouldSelect, _boosters->GetBoosterInventoryAmount(id));
}

void BoosterWheelPopupComponentView::OfferToBuy(const std::string& id) {
  if (_offer) return;
  // The purchase may end after the row was closed, destroyed or filled again, so the action looks
  // everything up anew instead of keeping the button. A bought booster is selected at once.
  _offer = StorePopups::OpenBoosterPurchasePopup(
      id, SpendCoinEntryPointOptions::PreLevel, [self = Handle(this), id] {
        BoosterAddPopupButton* button = self && self->_isOpen ? self->GetBoosterButton(id) : nullptr;
        if (!button || !self->_boosters->SelectBooster(id)) return;
        button->PreSelectAndRefreshInventory(self->_boosters->GetBoosterInventoryAmount(id));
      });
}

std::vector<std::string> BoosterWheelPopupComponentView::AttemptConsumptionOfSelectedBoosters() {
  std::vector<std::string> taken;
  if (!_boosters) return taken;
  for (const std::string& id : _boosters->GetSelections()) {
    const BoosterAddPopupButton* button = GetBoosterButton(id);
    if (!button || button->IsLocked() || _tutorialIsActive) continue;
    // The order matters: an active unlimited item skips TakeAlong, so the stock isn't touched. If
    // A is unlimited, B is in stock and C is refused by TakeAlong, the result is A and B.
    if (_timedRewards->IsUnlimitedItemActive(id) || _boosters->TakeAlong(id)) taken.push_back(id);
  }
  if (_tutorialIsActive && !_tutorialSelectedBoosterID.empty()) taken.push_back(_tutorialSelectedBoosterID);
  // Comes after the loop, which still reads the selections. It also keeps a second call from
  // consuming the same boosters again.
  _boosters->ClearSelections();
  return taken;
}

void BoosterWheelPopupComponentView::RefreshInventories() {
  for (const auto& button : AvailableBoosters) {
    button->Refresh(button->IsSelected, _boosters->GetBoosterInventoryAmount(button->Config.Id));
  }
}

void BoosterWheelPopupComponentView::Close() {
  // Only the first call after Initialize clears the selection. Later calls do nothing, and neither
  // does a call before Initialize, when _boosters is still null.
  if (std::exchange(_isOpen, false)) _boosters->ClearSelections();
}

void BoosterWheelPopupComponentView::Clean() {
  Close();
  // The list is emptied before the buttons are destroyed, so nothing that runs meanwhile can find
  // a destroyed button in it.
  for (const auto& button : std::exchange(AvailableBoosters, {})) {
    if (button) button->Object().DestroyNow();
  }
}

BoosterAddPopupButton* BoosterWheelPopupComponentView::GetBoosterButton(const std::string& id) const {
  const auto found =
      std::ranges::find_if(AvailableBoosters, [&](const auto& button) { return button->Config.Id == id; });
  return found == AvailableBoosters.end() ? nullptr : found->Get();
}

void BoosterWheelPopupComponentView::AllowBoosterSelectionForPreGameTutorial(const std::string& id) {
  // Holds until CleanUpFromTutorials. An empty id means that no booster is taken along.
  _tutorialIsActive = true;
  _tutorialSelectedBoosterID = id;
}

void BoosterWheelPopupComponentView::PrepareForTutorials() {
  RefreshInventories();
  // Blocks only the buttons themselves. The row stays open, so code can still call
  // AttemptSelectionOfBooster.
  for (const auto& booster : AvailableBoosters) booster->Btn->IsInteractable = false;
}

void BoosterWheelPopupComponentView::CleanUpFromTutorials() {
  RefreshInventories();
  _tutorialIsActive = false;
  _tutorialSelectedBoosterID.clear();
  for (const auto& button : AvailableBoosters) button->CleanUpFromTutorials();
}
