#include "level/view/hud/GameStartView.h"

#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/profiles/SessionSetup.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/view/hud/HudView.h"
#include "level/view/tutorials/TutorialLevelHudView.h"

namespace {
constexpr float DelayBeforeBanner = 0.5f;
}

void GameStartView::DoGameStart(const WatcherPtr& watcher, std::function<void()> mark) const {
  const auto end = [self = *this, watcher, mark] {
    self.ShowPreBoosters(*watcher);
    self.BeginTutorial(*watcher);
    mark();
  };
  const Handle<ObjectiveBannerView> banner = _hudView->HudExtension->ObjectiveBanner;
  if (!banner) return end();
  banner->Object().SetActive(true);
  banner->Populate(_hudView->Setup ? _hudView->Setup->Id : "");
  _hudView->Delay(
      [banner, end] {
        if (!banner) return;
        banner->Display([banner, end] {
          if (banner) banner->Object().SetActive(false);
          end();
        });
      },
      DelayBeforeBanner);
}

void GameStartView::BeginTutorial(const BaseUpdatePackageWatcher& watcher) const {
  // Who watches a replay has nothing to learn.
  if (!_hudView || !_hudView->Accessor || _hudView->IsAnInstantReplay) return;
  const auto& data = watcher.PackageAs<KQGameStartUpdatePackage>()->EnterLevelTutorialData;
  auto* level = _hudView->Accessor->GetActiveModule<TutorialLevelHudView>();
  if (!data.TutorialProfile || !level) return;
  auto request = std::make_shared<LevelTutorialTriggerExecutionData>(
      TutorialTriggerPoints::EnterLevel, data.TutorialProfile->AtLevelBeginTutorialID, level,
      level->GetLevelFacts());
  request->GeneratedItemPositions = data.GeneratedItemPositions;
  TutorialViewManager::AttemptToTriggerTutorial(request);
}

void GameStartView::ShowPreBoosters(const BaseUpdatePackageWatcher& watcher) const {
  if (!_hudView || !_hudView->HudExtension) return;
  for (const auto& update : watcher.PackageAs<KQGameStartUpdatePackage>()->PreBoosterUpdates) {
    if (const auto* moves = As<PlusBoosterUpdate>(update.get())) {
      _hudView->HudExtension->MovesHud->ShowPlusBooster(moves->Moves);
    }
  }
}
