/*
 * Creates a button for each booster on offer in the active level and passes the level's answers on
 * to the buttons. A press goes from the button to the level, which answers through
 * `DidSuccessfullySelectBooster` and later `DidSuccessfullyUseBooster`; the latter also decides
 * whether the stock is charged. The buttons call back through `IBoosterAttentionEffectsController`
 * to stop or restart the shine and to reset each other. All of this works on `_boosters`, which
 * `Initialize` fills.
 */
#include "level/view/hud/MidGameBoostersHudView.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/UiElement.h"
#include "framework/core/Services.h"
#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"
#include "level/view/content/BoosterContent.h"
#include "meta/catalogue/LevelBoosterLocks.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/rewards/PlayerBoosterProgress.h"

namespace {

constexpr double DelayBeforeShine = 4;

// Works without an active level too: the offer is then requested with neither node nor level. The
// level is also null if the selected mini has another type than `KQMiniLevelProfile`.
std::vector<BoosterDisplayConfiguration> FindBoosters() {
  const PlayerBoosterProgress progress(Services::Need<PlayerManager>());
  const BoosterUnlockRequirementsAccessor locks(progress);
  const auto selection =
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  if (!selection) return GetMidBoostersOnOffer(locks, nullptr, nullptr);
  const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(selection->Mini());
  return GetMidBoostersOnOffer(locks, selection->Node.get(), level.get());
}

}  // namespace

void MidGameBoostersHudView::Describe(Fields& fields) {
  fields("ExampleMidGameBooster", ExampleMidGameBooster, FieldRule::Required);
  fields("BoosterContainer", BoosterContainer, FieldRule::Required);
  fields("TapHint", TapHint);
  fields("BoosterInGameAttentionDelayBetweenBoosters", BoosterInGameAttentionDelayBetweenBoosters);
}

void MidGameBoostersHudView::Initialize() {
  for (const BoosterDisplayConfiguration& booster : FindBoosters()) {
    AddMidGameBooster(booster.Id, booster.IsLocked, BoosterContent::GetIcon(booster.Icon));
    if (booster.IsLocked) _boosters.Get(booster.Id)->ShowUnlock(booster.LockedText);
  }
  // The container is hidden as well if there are no boosters at all, because `IsAny` is false for
  // an empty map.
  BoosterContainer->SetActive(IsAny([](const MidGameBoosterView& booster) { return !booster.IsLocked(); }));
}

// Changes only the opacity; whether a button reacts is up to its `SetInteractable`. Zero moves
// give 0.4, one or more give full opacity.
void MidGameBoostersHudView::ShowMovesLeft(int moves) {
  if (auto* buttons = BoosterContainer->GetComponent<UiGroup>()) buttons->Alpha = moves > 0 ? 1 : 0.4f;
}

void MidGameBoostersHudView::OnFrame() {
  if (!TapHint) return;
  // Read from the buttons in each frame, because `Selected` changes in several places.
  TapHint->SetActive(IsAny([](const MidGameBoosterView& booster) { return booster.Selected; }));
}

bool MidGameBoostersHudView::IsAny(bool (*test)(const MidGameBoosterView&)) const {
  for (const auto& [id, booster] : _boosters) {
    if (test(*booster)) return true;
  }
  return false;
}

// The clone is switched on because the template is inactive. The button gets this view as its bar,
// so it can reach the other buttons.
void MidGameBoostersHudView::AddMidGameBooster(const std::string& id, bool isLocked,
                                               std::shared_ptr<Sprite> icon) {
  EngineObject& object = GetEngine().Clone(ExampleMidGameBooster->Object(), BoosterContainer.Get());
  object.SetActive(true);
  auto* view = object.GetComponent<MidGameBoosterView>();
  view->Initialize(id, std::move(icon), Services::Need<PlayerManager>(), isLocked, *this);
  _boosters.Set(id, view);
}

// The other buttons are deselected even if the chosen booster has no button here. Example: A is
// selected and the player presses B. B clears A's request and sends its own; on the answer, A goes
// off without sending anything and B becomes selected.
void MidGameBoostersHudView::DidSuccessfullySelectBooster(bool isSelected, const std::string& boosterId) {
  const auto chosen = _boosters.Get(boosterId);
  if (isSelected) {
    for (const auto& [id, booster] : _boosters) {
      if (booster != chosen && booster->Selected) booster->Deselect();
    }
    if (!chosen) return;
    // Otherwise the button would send a second request, which cancels the selection.
    chosen->DidSendSelection = true;
    chosen->Select();
  } else if (chosen && chosen->Selected) {
    chosen->Deselect();
  }
}

void MidGameBoostersHudView::DidSuccessfullyUseBooster(const std::string& boosterId, bool isCharged) {
  const auto booster = _boosters.Get(boosterId);
  if (!booster) return;
  PlayerManager& player = Services::Need<PlayerManager>();
  // Called before any return, because it also ends the button's pending request.
  const bool wasFree = booster->UsedBooster();
  // Two cases cost nothing: the booster was free when it was selected, even if that time is over
  // now, or it is free at this moment.
  if (wasFree || player.TimedRewardInventoryModule.IsUnlimitedItemActive(boosterId)) return;
  if (isCharged) {
    player.BoosterInventoryModule.ConsumeBooster(boosterId);
    booster->RefreshInventory();
  } else {
    // Takes the lent item back. With 2 in stock the button showed 3 and now shows 2 again; the
    // real stock isn't touched.
    booster->DeactivateTutorialInventory();
  }
}

// Includes buttons that aren't selected, so that toggles without a confirmed selection go off too.
void MidGameBoostersHudView::DeselectAll() {
  for (const auto& [id, booster] : _boosters) booster->Deselect();
}

void MidGameBoostersHudView::ClearSends() {
  for (const auto& [id, booster] : _boosters) booster->DidSendSelection = false;
}

// Nothing resets the flag, so from here on `StartAllBoosterAttentionEffectsForLevel` can restart
// the shine after each pause.
void MidGameBoostersHudView::EnableBoosterAttentionEffects() {
  _boosterAttentionEffectsAreEnabled = true;
  StartBoosterAttentionEffects();
}

void MidGameBoostersHudView::StartAllBoosterAttentionEffectsForLevel() {
  if (_boosterAttentionEffectsAreEnabled) StartBoosterAttentionEffects();
}

void MidGameBoostersHudView::StopAllBoosterAttentionEffectsForLevel() {
  if (_boosterAttentionEffectsAreEnabled) StopBoosterAttentionEffects();
}

// Stopping first ensures that only one `Shine` runs and that its initial delay starts over.
void MidGameBoostersHudView::StartBoosterAttentionEffects() {
  StopBoosterAttentionEffects();
  _shine = StartRoutine(Shine());
}

// The routine ends before the buttons are reset, otherwise it could start the effect on a button
// that has just returned to normal.
void MidGameBoostersHudView::StopBoosterAttentionEffects() {
  _shine.Stop();
  for (const auto& [id, booster] : _boosters) booster->StopAttentionEffect();
}

// Makes one pass and ends. With the default interval the first button shines after 4 seconds, the
// second after 4.06 and the third after 4.12. Locked or selected buttons skip the effect but still
// take up their interval.
Routine MidGameBoostersHudView::Shine() {
  co_await Seconds(DelayBeforeShine);
  // Iterates over a copy, because the map could change during the waits. The handles are tested
  // for the same reason: a button may be gone by its turn.
  for (const auto& [id, booster] : BoosterViews(_boosters)) {
    if (booster) booster->StartAttentionEffect();
    co_await Seconds(BoosterInGameAttentionDelayBetweenBoosters);
  }
}
