/*
 * Keeps one badge view per map place in step with the badges that are due. The first frame
 * subscribes to data refreshes, and the first refresh with a ready game also subscribes to player
 * changes; both lead to the same rebuild, which reuses, creates or destroys views. Between
 * rebuilds, a view with a countdown checks it every frame and hides itself when the text becomes
 * empty. Only the next Populate can show it again.
 */
#include "ui/map/BadgesHudView.h"

#include "context/ApplicationContext.h"
#include "context/KQTimeUtils.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Services.h"
#include "framework/values/TimeUtils.h"
#include "level/view/content/BoosterContent.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/SagaMapBadgesManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "presentation/controls/LocalImage.h"
#include "services/downloads/DataRefreshManager.h"

void BadgeView::Describe(Fields& fields) {
  fields("Button", Button, FieldRule::Required);
  fields("Image", Image, FieldRule::Required);
  fields("BoosterContainer", BoosterContainer, FieldRule::Required);
  fields("BoosterImage", BoosterImage, FieldRule::Required);
  fields("TimerContainer", TimerContainer, FieldRule::Required);
  fields("Timer", Timer, FieldRule::Required);
}

void BadgeView::OnCreate() {
  Button->Clicked.ListenForever([this] {
    if (_badge.OpenKey) Services::Need<LiveOpsManager>().ShowActiveEventMessage(*_badge.OpenKey);
  });
}

void BadgeView::Populate(const BadgeViewData& badge) {
  _badge = badge;
  Object().SetActive(true);
  const bool isBooster = !badge.OptionalBooster.empty();
  // A booster badge only informs, so it can't be tapped. The event picture and the booster
  // container exclude each other.
  Button->IsInteractable = !isBooster;
  Image->Object().SetActive(!isBooster);
  BoosterContainer->SetActive(isBooster);
  TimerContainer->SetActive(isBooster || badge.TimeWhenRewardEnds > 0);
  if (!isBooster) {
    return Image->Set(KQLiveOpsManager::PathForImageName(badge.Image), !badge.Image.IsDownloadedImage);
  }
  BoosterImage->Sprite = BoosterContent::GetIcon(badge.OptionalBooster);
}

std::string BadgeView::TimeLeft() const {
  if (!_badge.OptionalBooster.empty()) {
    auto& rewards = Services::Need<PlayerManager>().TimedRewardInventoryModule;
    return rewards.TimeLeftForActiveReward(_badge.OptionalBooster);
  }
  // The end time is in milliseconds: an end at 90000 with a clock at 60000 leaves 30000. An
  // invalidated event counts as over even if time is left.
  const int64_t left = _badge.TimeWhenRewardEnds - TimeUtils::GetTimeNowInMilliseconds();
  return left <= 0 || Services::Need<LiveOpsManager>().IsEventInvalidated(*_badge.OpenKey)
             ? ""
             : KQTimeUtils::GetShortFormat(left);
}

void BadgeView::OnFrame() {
  // A badge without a countdown must stop here. Its end time of 0 would give an empty text, and
  // the badge would hide itself.
  if (!TimerContainer->IsActive()) return;
  Timer->Text = TimeLeft();
  if (Timer->Text.empty()) Object().SetActive(false);
}

void BadgesHudView::Describe(Fields& fields) {
  fields("ExampleBadgeView", ExampleBadgeView, FieldRule::Required);
  fields("BadgeLocations", BadgeLocations);
}

void BadgesHudView::OnFirstFrame() {
  _dataChanges = DataRefreshManager::DisplayUpdaters.Listen([this] { Populate(); });
}

void BadgesHudView::Populate() {
  if (!ApplicationContext::IsGameReady()) return;
  if (!_playerChanges) {
    // Another device may have started events or taken their rewards.
    _playerChanges = Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
        [this] { Populate(); });
  }
  // With old views at A and B and new badges at B and C, B's view is reused, C's is created and
  // A's is destroyed.
  OrderedMap<std::string, Handle<BadgeView>> shown;
  for (const auto& [location, candidates] : Services::Need<SagaMapBadgesManager>().GetBadgesForDisplay()) {
    const Handle<EngineObject> place = BadgeLocations.Get(location);
    if (!place) continue;
    Handle<BadgeView> view = _badgeViews.Get(location);
    if (!view)
      view = HelperEngine::MakeFromPrefab(*ExampleBadgeView, place.Get(), false).GetComponent<BadgeView>();
    if (!view) continue;
    // Only the first candidate of a place is shown. Populate also reactivates a reused view that
    // had hidden itself.
    view->Populate(candidates.front());
    shown.Set(location, view);
  }
  // Must run before the new map replaces the old one, which is the only record of the views to
  // remove.
  for (const auto& [location, view] : _badgeViews) {
    if (view && !shown.Contains(location)) view->Object().Destroy();
  }
  _badgeViews = std::move(shown);
}
