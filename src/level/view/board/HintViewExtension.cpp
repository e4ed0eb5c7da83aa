/*
 * Waits until the player has been idle for a while, then shows a possible move. One package
 * supplies the cells and another starts the timer; the update cycle shows the hint once both are
 * there and the wait is over. Showing it uses up the cells and the timer, so the next hint needs
 * both packages again. The animated subclass lets the two pieces nudge each other, pauses and
 * repeats until its list of elements is cleared.
 */
#include "level/view/board/HintViewExtension.h"

#include "engine/core/Engine.h"
#include "level/match3/hits/CustomMechanic.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/view/board/CellElementView.h"

namespace {
constexpr const char* Body = ElementAnimatorViewExtension::ElementContainerTransform;
constexpr const char* RendererTransform = ElementAnimatorViewExtension::ElementRendererTransform;
constexpr float ReturnSeconds = 0.06f;
}  // namespace

HintViewExtension::HintViewExtension() {
  Packages.On<HintUpdatePackage>([this](const auto& hint) { SetUpPlayerHint(hint.HintCells); });
  Packages.On<HintTimerStartPackage>([this](const auto&) { StartPlayerHintTimer(); });
}

void HintViewExtension::DoUpdateCycle() {
  if (_nextHint.empty() || !_hintTimerIsRunning) return;
  // With a wait of 7 seconds and a timer started at 10, the hint appears in the first cycle after
  // 17.
  if (Engine::Current().Time().Now - _startHintTime > HintWaitTime()) ShowPlayerHint();
}

void HintViewExtension::Clean() {
  _startHintTime = 0;
  _hintTimerIsRunning = false;
  _nextHint.clear();
  _activeHintCells.clear();
}

void HintViewExtension::SetUpPlayerHint(const std::vector<CellPosition>& cells) {
  if (cells.empty()) {
    Clean();
  } else {
    _nextHint = cells;
  }
}

void HintViewExtension::StartPlayerHintTimer() {
  _startHintTime = Engine::Current().Time().Now;
  _hintTimerIsRunning = true;
}

void HintViewExtension::HidePlayerHint() {
  // The cells are looked up before `Clean`, which forgets them.
  if (!_activeHintCells.empty()) HideHintAnimation(CellsAt(_activeHintCells));
  Clean();
}

void HintViewExtension::ShowPlayerHint() {
  // The copy is needed because `Clean` empties `_nextHint`. The active cells are stored after
  // `Clean` for the same reason, as it empties them too.
  const std::vector<CellPosition> positions = _nextHint;
  ShowHintAnimation(CellsAt(positions));
  Clean();
  _activeHintCells = positions;
}

HintViewExtension::Cells HintViewExtension::CellsAt(const std::vector<CellPosition>& positions) const {
  Cells cells;
  for (const CellPosition position : positions) cells.push_back(Accessor->GetCellView(position));
  return cells;
}

void CellAnimatedHintViewExtension::DoUpdate(const WatcherPtr& watcher) {
  if (_hintEnable) {
    HintViewExtension::DoUpdate(watcher);
  } else {
    // A disabled hint still has to complete its watcher, since the base class no longer handles
    // the package.
    watcher->MarkCompleted();
  }
}

void CellAnimatedHintViewExtension::DisableHint() {
  Clean();
  // The cells can be left empty, because hiding works from the recorded nudges instead.
  HideHintAnimation({});
  _hintEnable = false;
}

// Also ends unfinished nudges, which would otherwise delay the next movement or pull the pieces back to their
// old cells.
void CellAnimatedHintViewExtension::HideHintAnimation(const Cells&) {
  // Stops the repetition: a later call of `AnimateElements` finds no pair and returns.
  ElementCtns.clear();
  // The list is emptied before the loop, since ending an animation may run the group's completion,
  // which clears `_nudges` as well.
  for (const Nudge& nudge : std::exchange(_nudges, {})) {
    // Skips a piece whose view is gone or whose container has a different view by now.
    if (!nudge.View || nudge.View.Get() != nudge.Container->GetView()) continue;
    for (const char* part : {Body, RendererTransform}) {
      // Queued animations are removed first, so that ending the current one leaves nothing to
      // follow it.
      nudge.Animations->QueuedAnimationsByTransform.Remove(part);
      nudge.Animations->CompleteAnimationOnKey(part);
    }
    nudge.Animations->AddAnimation(
        std::make_shared<ScaleAnimation>(nudge.Scale, ReturnSeconds, RendererTransform));
    nudge.View->MoveToCenter(nullptr, ReturnSeconds);
  }
}

void CellAnimatedHintViewExtension::ShowHintAnimation(const Cells& cells) {
  ElementCtns.clear();
  for (const CellContainerPtr& cell : cells) {
    if (!cell) continue;
    if (auto element = Accessor->GetElementOnCellOnLayer<MainLayer>(cell))
      ElementCtns.push_back(std::move(element));
  }
  AnimateElements();
}

void CellAnimatedHintViewExtension::AnimateElements() {
  // A hint needs exactly two pieces. The flag keeps a delayed repetition from starting while a run
  // is still in progress.
  if (_blockAnimations || ElementCtns.size() != 2) return;
  _blockAnimations = true;
  // Counts the pieces that are still moving. Both completions share it, and the second one
  // unblocks the animation and schedules the next run 3 seconds later.
  const auto running = std::make_shared<int>(2);
  const auto onEnd = [this, running] {
    if (--*running > 0) return;
    _blockAnimations = false;
    _nudges.clear();
    Accessor->Delay([this] { AnimateElements(); }, 3);
  };
  const std::vector<ElementContainerPtr> pair = ElementCtns;
  for (int i = 0; i < 2; ++i) {
    Nudge nudge = MakeNudge(pair[i], pair[1 - i]);
    if (!nudge.Animations) {
      // A piece that can't move counts as finished. Otherwise the counter would stay above zero
      // and the flag would block later runs.
      onEnd();
      continue;
    }
    nudge.Animations->OnGroupCompletion = onEnd;
    Animator->AddAnimations({nudge.Animations}, pair[i]);
    _nudges.push_back(std::move(nudge));
  }
}

CellAnimatedHintViewExtension::Nudge CellAnimatedHintViewExtension::MakeNudge(
    const ElementContainerPtr& container, const ElementContainerPtr& towards) const {
  constexpr float duration = 0.16f;
  CellElementView* view = container->GetView();
  Transform* display =
      view && view->ActiveDisplayAdapter ? view->ActiveDisplayAdapter->GetTransform() : nullptr;
  const CellContainerPtr cell = container->GetCell(), other = towards->GetCell();
  if (!display || !cell || !other) return {};
  const Vec3 home = cell->CellOffset;
  const Vec3 near = static_cast<BoardView&>(*Accessor).GetMovementToCell(*cell, *other, 0.25f, false);
  const Vec3 scale = display->LocalScale();
  // Cells with equal B share a column. The piece gets shorter along the direction of the move and
  // wider across it: a scale of (1, 1) becomes (1.15, 0.85) in a column and (0.85, 1.15) in a row.
  const bool isColumn = cell->GetBoardPosition().B == other->GetBoardPosition().B;
  const Vec3 squashed = isColumn ? Vec3(scale.X * 1.15f, scale.Y * 0.85f, scale.Z)
                                 : Vec3(scale.X * 0.85f, scale.Y * 1.15f, scale.Z);
  auto group = std::make_shared<TransformVectorAnimationGroup>();
  // Two rounds of out and back give each transform four animations, 4 x 0.16 = 0.64 seconds in
  // sequence. Position and scale use different keys, so the squash accompanies the movement.
  for (int nudge = 0; nudge < 2; ++nudge) {
    group->AddAnimation(std::make_shared<PositionAnimation>(near, duration, false, Body));
    group->AddAnimation(std::make_shared<PositionAnimation>(home, duration, false, Body));
    group->AddAnimation(std::make_shared<ScaleAnimation>(squashed, duration, RendererTransform));
    group->AddAnimation(std::make_shared<ScaleAnimation>(scale, duration, RendererTransform));
  }
  return {container, view, group, scale};
}
