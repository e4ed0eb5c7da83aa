/*
 * Runs the opening of a level as a chain of callbacks. The banner appears after a short delay, and
 * when it has finished, the moves from boosters are shown and the tutorial is requested. The mark
 * is called last, which lets the package complete. Since the HUD can vanish between the steps, the
 * later ones check their handles again.
 */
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
constexpr float TimeToCountMoves = 1.2f;
}  // namespace

void GameStartView::DoGameStart(const WatcherPtr& watcher, std::function<void()> mark) const {
  // Copies this object, because the caller uses a temporary GameStartView that is gone before the
  // banner ends. The copied watcher keeps the package available for the later steps.
  const auto end = [self = *this, watcher, mark] {
    const bool isCounting = self.ShowPreBoosters(*watcher);
    const auto tutorial = self.FindTutorial(*watcher);
    const auto teach = [tutorial, mark] {
      if (tutorial) TutorialViewManager::AttemptToTriggerTutorial(tutorial);
      mark();
    };
    // The tutorial dims the screen, so the added moves are shown first.
    if (isCounting && tutorial &&
        TutorialViewManager::WillTriggerTutorial(tutorial->TriggerPoint, tutorial->Concept,
                                                 tutorial->LevelConditionalData.get())) {
      // Waits only if moves were added and a tutorial will really open; otherwise the mark would
      // be delayed for nothing.
      self._hudView->Delay(teach, TimeToCountMoves);
    } else {
      teach();
    }
  };
  // The caller must have checked HudExtension, as it is used here without a test.
  const Handle<ObjectiveBannerView> banner = _hudView->HudExtension->ObjectiveBanner;
  // Without a banner the remaining steps run immediately, within this call.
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

std::shared_ptr<LevelTutorialTriggerExecutionData> GameStartView::FindTutorial(
    const BaseUpdatePackageWatcher& watcher) const {
  // Replays have no tutorials.
  if (!_hudView || !_hudView->Accessor || _hudView->IsAnInstantReplay) return nullptr;
  const auto& data = watcher.PackageAs<KQGameStartUpdatePackage>()->EnterLevelTutorialData;
  auto* level = _hudView->Accessor->GetActiveModule<TutorialLevelHudView>();
  if (!data.TutorialProfile || !level) return nullptr;
  auto request = std::make_shared<LevelTutorialTriggerExecutionData>(
      TutorialTriggerPoints::EnterLevel, data.TutorialProfile->AtLevelBeginTutorialID, level,
      level->GetLevelFacts());
  request->GeneratedItemPositions = data.GeneratedItemPositions;
  return request;
}

bool GameStartView::ShowPreBoosters(const BaseUpdatePackageWatcher& watcher) const {
  if (!_hudView || !_hudView->HudExtension) return false;
  bool isCounting = false;
  for (const auto& update : watcher.PackageAs<KQGameStartUpdatePackage>()->PreBoosterUpdates) {
    if (const auto* moves = As<PlusBoosterUpdate>(update.get())) {
      // Moves is the new total and not the number added, so after several updates the counter
      // shows the last one's value.
      _hudView->HudExtension->ShowPlusBooster(moves->Moves);
      isCounting = true;
    }
  }
  return isCounting;
}
