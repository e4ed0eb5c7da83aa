#include "level/view/hud/HudView.h"

#include "app/constants/KQConstants.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/SessionReadyUpdate.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/lifecycle/GameOver.h"
#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/hud/GameStartView.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputs.h"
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

bool HudView::DoesViewRespondToPackage(const BaseUpdatePackage& package) const {
  return As<SessionReadyUpdate>(&package) || As<GameHideLoadingUpdatePackage>(&package) ||
         As<MoveUpdate>(&package) || As<StarPackage>(&package) || As<LimitReachedUpdate>(&package) ||
         As<GameWonUpdate>(&package) || As<PlusBoosterUpdate>(&package) || As<ScorePackage>(&package) ||
         As<BoardShuffleUpdatePackage>(&package) || As<KQGameStartUpdatePackage>(&package) ||
         As<BigMatchFeedbackPackage>(&package);
}

bool HudView::DoUpdateOnView(const WatcherPtr& watcher) {
  GeneralHudOverlayExtensionView* hud = HudExtension.Get();
  if (const auto* ready = watcher->PackageAs<SessionReadyUpdate>()) {
    Setup = ready->Setup;
    // Gates and shops give no stars.
    const bool hasStars = !dynamic_cast<const LevelGroupNodeProfile*>(ready->Node.get());
    if (hud) hud->StarsHud->Object().SetActive(hasStars);
    IsReadyForStart = true;
  } else if (watcher->PackageAs<GameHideLoadingUpdatePackage>()) {
    HideLoading(watcher);
  } else if (watcher->PackageAs<LimitReachedUpdate>()) {
    ShowOutOfMoves();
  } else if (!hud) {
    // The level plays without counters too.
  } else if (const auto* moves = watcher->PackageAs<MoveUpdate>()) {
    hud->RespondToMovesUpdate(moves->Moves);
  } else if (const auto* stars = watcher->PackageAs<StarPackage>()) {
    hud->AnimateStars(stars->Stars, stars->PercentageWithinStarRange);
  } else if (const auto* booster = watcher->PackageAs<PlusBoosterUpdate>()) {
    hud->MovesHud->ShowPlusBooster(booster->Moves);
  } else if (const auto* score = watcher->PackageAs<ScorePackage>()) {
    hud->DisplayTotalScore(score->Overall);
  } else if (watcher->PackageAs<GameWonUpdate>()) {
    hud->BigWordsHud->ShowBigWordType(BigWordType::Win, watcher, [confetti = hud->Confetti] {
      BaseAudioManager::PlayAudio("mus_WinFare_Loop");
      if (confetti) confetti->Begin();
    });
  } else if (const auto* shuffle = watcher->PackageAs<BoardShuffleUpdatePackage>()) {
    if (shuffle->IsShuffling) hud->BigWordsHud->ShowBigWordType(BigWordType::Shuffle, watcher);
  } else if (const auto* matches = watcher->PackageAs<BigMatchFeedbackPackage>()) {
    hud->BigWordsHud->ShowBigMatchWords(*matches, watcher);
  } else if (watcher->PackageAs<KQGameStartUpdatePackage>()) {
    GameStartView(*this).DoGameStart(watcher);
    return true;
  }
  watcher->MarkCompleted();
  return true;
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
