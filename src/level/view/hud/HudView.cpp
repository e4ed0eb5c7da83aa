#include "level/view/hud/HudView.h"

#include "context/KQConstants.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/SessionReadyUpdate.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/hud/GameStartView.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/catalogue/NodeProfile.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {
constexpr float DelayAfterLoading = 0.2f;
}

void HudView::ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) {
  for (const auto& rect : extensions) {
    if (!rect) continue;
    if (auto* found = rect->Object().GetComponent<GeneralHudOverlayExtensionView>()) HudExtension = found;
  }
}

HudView::HudView() {
  using Mark = PackageHandlers::Mark;
  Packages.On<SessionReadyUpdate>([this](const auto& ready) { Prepare(ready); });
  Packages.On<GameHideLoadingUpdatePackage>(
      [this](const auto&, const WatcherPtr& watcher) { HideLoading(watcher); });
  Packages.On<LimitReachedUpdate>([this](const auto&) { ShowOutOfMoves(); });
  Packages.On<MoveUpdate>([this](const auto& moves) {
    if (HudExtension) HudExtension->RespondToMovesUpdate(moves.Moves);
  });
  Packages.On<StarPackage>([this](const auto& stars) {
    if (HudExtension) HudExtension->AnimateStars(stars.Stars, stars.PercentageWithinStarRange);
  });
  Packages.On<PlusBoosterUpdate>([this](const auto& booster) {
    if (HudExtension) HudExtension->MovesHud->ShowPlusBooster(booster.Moves);
  });
  Packages.On<ScorePackage>([this](const auto& score) {
    if (HudExtension) HudExtension->DisplayTotalScore(score.Overall);
  });
  Packages.On<GameWonUpdate>([this](const auto&, const WatcherPtr& watcher) {
    if (!HudExtension) return;
    HudExtension->BigWordsHud->ShowBigWordType(BigWordType::Win, watcher,
                                               [confetti = HudExtension->Confetti] {
                                                 BaseAudioManager::PlayAudio("mus_WinFare_Loop");
                                                 if (confetti) confetti->Begin();
                                               });
  });
  Packages.On<BoardShuffleUpdatePackage>([this](const auto& shuffle, const WatcherPtr& watcher) {
    if (HudExtension && shuffle.IsShuffling)
      HudExtension->BigWordsHud->ShowBigWordType(BigWordType::Shuffle, watcher);
  });
  Packages.On<BigMatchFeedbackPackage>([this](const auto& matches, const WatcherPtr& watcher) {
    if (HudExtension) HudExtension->BigWordsHud->ShowBigMatchWords(matches, watcher);
  });
  Packages.On<KQGameStartUpdatePackage>([this](const auto&, const WatcherPtr& watcher, const Mark& mark) {
    if (HudExtension) GameStartView(*this).DoGameStart(watcher, mark);
  });
}

void HudView::Prepare(const SessionReadyUpdate& ready) {
  Setup = ready.Setup;
  // Gates and shops give no stars.
  const bool hasStars = !dynamic_cast<const LevelGroupNodeProfile*>(ready.Node.get());
  if (HudExtension) HudExtension->StarsHud->Object().SetActive(hasStars);
  IsReadyForStart = true;
}

void HudView::ShowOutOfMoves() {
  const auto end = [self = Handle(this)] {
    if (self) self->_isOutOfMoves = true;
  };
  if (!HudExtension || !HudExtension->OutOfMoves) return end();
  BaseAudioManager::StopAllMusic();
  BaseAudioManager::PlayAudio("sfx_game_lose-stinger");
  HudExtension->OutOfMoves->Display("", end);
}

void HudView::HideLoading(const WatcherPtr& watcher) {
  watcher->RequireMarks(1);
  BaseSceneTransitionController::SceneHasLoaded(KQConstants::LevelSceneName, [self = Handle(this), watcher] {
    if (!self) return;
    self->Delay([watcher] { watcher->MarkCompleted(); }, DelayAfterLoading);
  });
}

void HudView::DeclineMoreMoves() {
  const InputManager* inputs = InputManager::GetInstance();
  const auto answer = inputs ? inputs->GetExtension<ContinueGameInputExtension>() : nullptr;
  // Before the session asks, it would refuse the answer.
  if (!answer || !answer->IsSessionAsking()) return;
  answer->ShouldContinueGame(false, {});
  _isOutOfMoves = false;
}

void HudView::DoUpdateCycle() {
  ModuleView::DoUpdateCycle();
  // Nothing offers more moves yet, so the level ends.
  if (_isOutOfMoves) DeclineMoreMoves();
  const InputManager* inputs = InputManager::GetInstance();
  const auto quit = inputs ? inputs->GetExtension<QuitGameInputExtension>() : nullptr;
  if (!quit || !HudExtension) return;
  HudExtension->Pause->IsInteractable = quit->IsAllowedToShowPauseMenu() && !IsTutorialActive;
}

Vec2 HudView::GetRightBorderPosition() const {
  return HudExtension ? HudExtension->GetRightBorderPosition() : Vec2();
}

void HudView::LetMovesHudKnowToTurnOffQueue() {
  if (HudExtension) HudExtension->MovesHud->TurnOffMovesUpdateQueue();
}

void HudView::DeliverPowerupToBoardFromMoveCounter(const std::shared_ptr<CellContainer>& cell,
                                                   KQCellElementView& view, Vec3 toBoardPosition,
                                                   float duration) {
  view.Reorder(cell, nullptr, KQCellElementView::AboveBoardNormalAnimationOrder);
  if (HudExtension && HudExtension->MovesHud && HudExtension->MovesHud->Label) {
    view.GetTransform().SetPosition(HudExtension->MovesHud->Label->GetTransform().Position());
  }
  const auto land = [view = Handle(&view)] {
    if (view) view->Destroy();
  };
  StartRoutine(MoveItemAnimation(&view.GetTransform(), toBoardPosition, duration, land, 0));
}
