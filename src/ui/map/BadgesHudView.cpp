#include "ui/map/BadgesHudView.h"

#include "context/ApplicationContext.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/utilities/RewardablesContent.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/player/PlayerManager.h"
#include "services/downloads/DataRefreshManager.h"

void BadgeView::Describe(Fields& fields) {
  fields("BoosterImage", BoosterImage, FieldRule::Required);
  fields("Timer", Timer, FieldRule::Required);
}

void BadgeView::Populate(const std::string& boosterId) {
  _boosterId = boosterId;
  const ContentAccessor* contents = ContentAccessor::Instance();
  const auto* icons = contents ? contents->GetContent<RewardablesContent>() : nullptr;
  BoosterImage->Sprite = icons ? icons->GetIconForRewardable(boosterId) : nullptr;
  Object().SetActive(true);
}

void BadgeView::OnFrame() {
  auto& rewards = ApplicationContext::Instance()->PlayerManager->TimedRewardInventoryModule;
  Timer->Text = rewards.TimeLeftForActiveReward(_boosterId);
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
  const auto boosters =
      ApplicationContext::Instance()->PlayerManager->TimedRewardInventoryModule.GetActiveUnlimitedBoosters();
  Show(BadgeLocation::BottomLeft, boosters.empty() ? "" : boosters.front().RewardId);
}

void BadgesHudView::Show(const std::string& location, const std::string& boosterId) {
  Handle<BadgeView> view = _badgeViews.Get(location);
  if (boosterId.empty()) {
    if (view) view->Object().Destroy();
    _badgeViews.Remove(location);
    return;
  }
  const Handle<EngineObject> place = BadgeLocations.Get(location);
  if (!place) return;
  if (!view) {
    view = HelperEngine::MakeFromPrefab(*ExampleBadgeView, place.Get(), false).GetComponent<BadgeView>();
    _badgeViews.Set(location, view);
  }
  if (view) view->Populate(boosterId);
}
