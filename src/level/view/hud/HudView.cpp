/*
 * Turns the packages of a running level into calls on the HUD's canvas component and on popups.
 * The constructor registers a handler for each kind of package, and handlers that need time hold
 * their package open through its watcher or mark. The canvas component is found separately, so
 * code that uses it first checks that it is there. Each update cycle also decides whether the
 * pause and booster buttons react, depending on the state of the level and of tutorials.
 */
#include "level/view/hud/HudView.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLevelObjectiveResponder.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScorePackage.h"
#include "level/engine/session/SessionReadyUpdate.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/lifecycle/GameStartMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/content/CellElementContent.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "level/view/hud/ContinueGameInput.h"
#include "level/view/hud/GameStartView.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/BoosterOptions.h"
#include "meta/progress/ClientSessionData.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {
constexpr float DelayAfterLoading = 0.2f;
}

void HudView::ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) {
  for (const auto& rect : extensions) {
    if (!rect) continue;
    // Rects without the component are skipped. If several have it, the last one is kept.
    if (auto* found = rect->Object().GetComponent<GeneralHudOverlayExtensionView>()) HudExtension = found;
  }
}

HudView::HudView() {
  using Mark = PackageHandlers::Mark;
  Packages.On<SessionReadyUpdate>([this](const auto& ready) { Prepare(ready); });
  Packages.On<GameHideLoadingUpdatePackage>(
      [this](const auto&, const WatcherPtr& watcher) { HideLoading(watcher); });
  Packages.On<LimitReachedUpdate>([this](const auto& limit) { ShowLimitReached(limit); });
  Packages.On<MoveUpdate>([this](const auto& moves) {
    if (HudExtension) HudExtension->RespondToMovesUpdate(moves.Moves);
  });
  Packages.On<StarPackage>([this](const auto& stars) {
    if (HudExtension) HudExtension->AnimateStars(stars.Stars, stars.PercentageWithinStarRange);
  });
  Packages.On<ContinueGameUpdate>([this](const auto&) {
    if (HudExtension) HudExtension->MidGameBoosterHud->StopAllBoosterAttentionEffectsForLevel();
  });
  Packages.On<BoosterSelectedUpdate>([this](const auto& booster) {
    if (!HudExtension) return;
    HudExtension->MidGameBoosterHud->DidSuccessfullySelectBooster(booster.IsEnabled,
                                                                  booster.SelectedBoosterId);
  });
  Packages.On<BoosterUsedUpdate>([this](const auto& booster) { LaunchBooster(booster); });
  Packages.On<PlusBoosterUpdate>([this](const auto& booster) {
    if (HudExtension) HudExtension->ShowPlusBooster(booster.Moves);
  });
  Packages.On<ScorePackage>([this](const auto& score) {
    if (HudExtension) HudExtension->DisplayTotalScore(score.Overall);
  });
  Packages.On<GameWonUpdate>([this](const auto&, const WatcherPtr& watcher) {
    if (!HudExtension) return;
    // Comes before the word is queued, so that a later count of 5 moves no longer raises the alert
    // for few moves.
    HudExtension->GameWon();
    // Music and confetti wait for the word to appear, which can be later than this package if
    // other words are queued. The callback holds a handle to the HUD component, as that may be
    // gone by then.
    HudExtension->BigWordsHud->ShowBigWordType(BigWordType::Win, watcher, [hud = HudExtension] {
      BaseAudioManager::PlayAudio("mus_WinFare_Loop");
      if (hud && hud->Confetti) hud->Confetti->Begin();
      if (hud) hud->MidGameBoosterHud->StopAllBoosterAttentionEffectsForLevel();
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
    // The mark is handed on, so the opening sequence decides when this package is complete.
    if (HudExtension) GameStartView(*this).DoGameStart(watcher, mark);
  });
}

void HudView::Prepare(const SessionReadyUpdate& ready) {
  Setup = ready.Setup;
  // Stars won in gates and shops don't count, so they aren't shown.
  const bool hasStars = !dynamic_cast<const LevelGroupNodeProfile*>(ready.Node.get());
  if (HudExtension) HudExtension->StarsHud->Object().SetActive(hasStars);
  // Set last, as the level waits for it. It is set even without a canvas component, so a missing
  // HUD doesn't block the start.
  IsReadyForStart = true;
}

namespace {

std::shared_ptr<Sprite> FindPicture(const CustomerLimitCheckMechanic::Progress& missing) {
  const ContentAccessor* contents = ContentAccessor::Instance();
  if (!contents) return nullptr;
  auto* elements = contents->GetContent<ElementPresetIconContent>();
  // A boss level's goal has no pieces, so the boss's picture is used.
  auto picture = elements && !missing.Set.Options().empty()
                     ? elements->GetSpriteForElementSet(missing.Set, true)
                     : nullptr;
  const auto* characters = contents->GetContent<SpriteCharacterContent>();
  // Also the fallback for a goal that has pieces but no picture. If this finds nothing either, the
  // result is null, which the popup's input permits.
  if (!picture && characters) picture = characters->GetSpriteForCharacterId(missing.Character);
  return picture;
}

}  // namespace

void HudView::ShowLimitReached(const LimitReachedUpdate& limit) {
  // Replays don't offer more moves, because the recording contains the player's answer.
  if (IsAnInstantReplay) return;
  ContinueGameInput input;
  // Only this kind of limit carries goals. For others the popup opens with an empty list and no
  // shop warning.
  if (const auto* characters = As<KQCharacterLimitReachedUpdate>(&limit)) {
    for (const auto& missing : characters->LeftoverProgress) {
      input.Leftover.emplace_back(FindPicture(missing), missing.Leftover);
    }
    input.NeedsShopWarning = characters->IsSecondLevelInsideShop;
  }
  if (HudExtension) {
    // The popup receives the booster HUD so that it can pause the attention effects while it is
    // open.
    input.Controller = HudExtension->MidGameBoosterHud;
    input.Stage = HudExtension->Stage;
  }
  input.MissionsSummary = MissionLevelObjectiveResponder::FindLosses(limit);
  input.NumberOfOutOfMovesAttempts = Services::Need<ClientSessionData>().NumberOfOutOfMovesAttempts;
  input.PricingConsiderations.Set(PricingConsiderations::AffectedByGoalProgress,
                                  Services::Need<ClientSessionData>().CurrentLevelGoalProgress);
  // The input is moved, so it must be complete by now and can't be used afterwards.
  LevelPopups::OpenOutOfMovesPopup(std::move(input));
}

void HudView::LaunchBooster(const BoosterUsedUpdate& booster) {
  if (IsAnInstantReplay) return;
  // Other boosters belong to a continue offer and were paid for there.
  if (HudExtension && std::ranges::count(BoosterOptions::MidGame(), booster.BoosterId)) {
    // The second argument is false for a tutorial's free booster. The flag is then cleared, so
    // just one booster is free. Boosters outside the mid-game list don't use it up.
    HudExtension->MidGameBoosterHud->DidSuccessfullyUseBooster(booster.BoosterId, !AllowFakeBoosterUsage);
    AllowFakeBoosterUsage = false;
  }
}

void HudView::HideLoading(const WatcherPtr& watcher) {
  // Requested before the callback is registered, so the package can't complete while the scene is
  // still loading. It stays open until the mark made after the delay, 0.2 seconds after loading.
  watcher->RequireMarks(1);
  // Holds a handle to this view, because the scene may finish loading after the view was removed.
  BaseSceneTransitionController::SceneHasLoaded(KQConstants::LevelSceneName, [self = Handle(this), watcher] {
    if (!self) return;
    self->Delay([watcher] { watcher->MarkCompleted(); }, DelayAfterLoading);
  });
}

void HudView::DoUpdateCycle() {
  ModuleView::DoUpdateCycle();
  const auto quit = InputManager::Find<QuitGameInputExtension>();
  // Without the input extension or the canvas component, the buttons keep their present state.
  if (!quit || !HudExtension) return;
  const bool mayPause = quit->IsAllowedToShowPauseMenu() && !IsTutorialActive;
  // From the first turn until the level is decided, the button stays enabled even during a cascade. A request
  // to quit then waits for its end.
  _hasBegun = _hasBegun || quit->IsAllowedToShowPauseMenu();
  HudExtension->Pause->IsInteractable = _hasBegun && quit->IsLevelUndecided() && !IsTutorialActive;
  // An active tutorial makes mayPause false, so the loop below would disable the very booster that
  // the player is meant to try.
  if (AllowFakeBoosterUsage) return;
  for (const auto& [id, booster] : HudExtension->MidGameBoosterHud->GetBoosterViewsByID()) {
    // Stricter than the pause button: boosters are blocked whenever the pause menu isn't allowed,
    // for example during a cascade.
    booster->SetInteractable(mayPause);
  }
}

KQBoardView* HudView::GetActiveBoard() const {
  return Accessor ? Accessor->GetActiveModule<KQBoardView>() : nullptr;
}

Vec2 HudView::GetRightBorderPosition() const {
  return HudExtension ? HudExtension->GetRightBorderPosition() : Vec2();
}

void HudView::LetMovesHudKnowToTurnOffQueue() {
  if (HudExtension) HudExtension->MovesHud->TurnOffMovesUpdateQueue();
}

void HudView::LetOneMoveLeave(int number) {
  if (HudExtension) HudExtension->MovesHud->TakeOne();
  // Five notes, up and down.
  const int step = number % 8;
  // Numbers 0 to 4 play sounds 1 to 5, then 5, 6 and 7 play 4, 3 and 2, and 8 starts again at 1.
  // The number must not be negative, or the key would leave this range.
  BaseAudioManager::PlayAudio("sfx_game_addmoves" + std::to_string(std::min(step, 8 - step) + 1));
}

void HudView::DeliverPowerupToBoardFromMoveCounter(const std::shared_ptr<CellContainer>& cell,
                                                   KQCellElementView& view, Vec3 toBoardPosition,
                                                   float duration) {
  // Raises the view above the board's normal content, since it crosses other cells on its way.
  view.Reorder(cell, nullptr, KQCellElementView::AboveBoardNormalAnimationOrder);
  if (HudExtension && HudExtension->MovesHud && HudExtension->MovesHud->Label) {
    // The flight starts at the move counter's label. If there is none, it starts wherever the view
    // is now.
    view.GetTransform().SetPosition(HudExtension->MovesHud->Label->GetTransform().Position());
  }
  // A handle, because the view can be removed during the flight; landing then does nothing.
  const auto land = [view = Handle(&view)] {
    if (view) view->Destroy();
  };
  StartRoutine(MoveItemAnimation(&view.GetTransform(), toBoardPosition, duration, land, 0));
}
