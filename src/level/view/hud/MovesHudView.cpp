/*
 * Animates the counter of remaining moves, driven by the exits of animator states. `UpdateMoves`
 * and `ShowPlusBooster` store the target in `_nextMoveCount` and start an animation;
 * `HandleStateExit` swaps the number at the right moment and picks the next state. Numbers that
 * arrive during an animation wait in `_movesUpdateQueue` until it ends. `_isAnimating` guards all
 * of this and has to be cleared before the next state or queued number can start.
 */
#include "level/view/hud/MovesHudView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/localization/LocalizationManager.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

const int StatePlayMove = Animator::Hash("MovesCounter_Out");
const int StatePlayEnd = Animator::Hash("MovesCounter_In");
const int StateBoosterIntro = Animator::Hash("MovesCounter_ReverseOut");
const int StateBoosterLoop = Animator::Hash("MovesCounter_ReverseFull");
const int StateBoosterOutro = Animator::Hash("MovesCounter_ReverseIn");
constexpr int BoosterLoops = 4;

}  // namespace

void MovesHudView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("Label", Label, FieldRule::Required);
  fields("Caption", Caption);
  fields("LowMovesFont", LowMovesFont);
  fields("LowMovesColor", LowMovesColor);
}

// Saves the style that `UpdateVisual` restores once the number is no longer low.
void MovesHudView::OnFirstFrame() {
  _normalFont = Label->Style.Font;
  _normalColor = Label->Style.Color;
}

void MovesHudView::OnEnable() {
  _exits = Animate->StateExit.Listen([this](int state) { HandleStateExit(state); });
}

// Does nothing while an animation runs. The target stays in `_nextMoveCount`, and a running flip
// picks it up when it ends.
void MovesHudView::Play(int state) {
  if (std::exchange(_isAnimating, true)) return;
  Animate->Play(state);
}

void MovesHudView::UpdateMoves(int moves) {
  if (_isAnimating && _queueIsActive) {
    _movesUpdateQueue.push_back(moves);
    return;
  }
  _nextMoveCount = moves;
  // The first number appears without a flip. `ShowCount` leaves the style alone, so this also
  // works before `OnFirstFrame` has saved the normal one.
  if (std::exchange(_isInitialMoveSetup, false)) {
    ShowCount(moves);
  } else if (moves != _visibleMoveCount) {
    Play(StatePlayMove);
  }
}

// The queue is switched off first, otherwise `UpdateMoves` would append the number again during an
// animation. With 9, 8 and 7 waiting, the counter goes straight to 7.
void MovesHudView::TurnOffMovesUpdateQueue() {
  _queueIsActive = false;
  if (!_movesUpdateQueue.empty()) UpdateMoves(_movesUpdateQueue.back());
  _movesUpdateQueue.clear();
}

void MovesHudView::ShowPlusBooster(int moves) {
  _nextMoveCount = moves;
  Play(StateBoosterIntro);
}

void MovesHudView::ShowCount(int count) {
  _visibleMoveCount = count;
  Label->Text = std::to_string(count);
  if (Caption && LocalizationManager::Instance) {
    Caption->Text = LocalizationManager::Instance->Localize("MOVES", {count});
  }
}

void MovesHudView::UpdateVisual(int count) {
  ShowCount(count);
  // The limit is inclusive: 5 is low, 6 is normal. Without `LowMovesFont` only the color changes.
  const bool isLow = count <= LowMoves;
  Label->Style.Font = isLow && LowMovesFont ? LowMovesFont : _normalFont;
  Label->Style.Color = isLow ? LowMovesColor : _normalColor;
}

void MovesHudView::HandleStateExit(int state) {
  // `Play` ignores calls while `_isAnimating` is set, so the flag is cleared before a follow-up
  // state.
  const auto goOn = [this](int next) {
    _isAnimating = false;
    Play(next);
  };
  if (state == StatePlayMove) {
    // The animator starts `StatePlayEnd` by itself.
    if (_nextMoveCount != _visibleMoveCount) UpdateVisual(_nextMoveCount);
  } else if (state == StatePlayEnd) {
    // The target changed after the number was swapped, so another flip follows before the queue
    // gets its turn.
    if (_nextMoveCount != _visibleMoveCount) return goOn(StatePlayMove);
    _isAnimating = false;
    CheckMovesUpdateQueue();
  } else if (state == StateBoosterIntro) {
    _loopCount = 0;
    // The intro adds one move and each of the four loops another: from 10 the counter shows 11,
    // then 12, 13, 14 and 15.
    UpdateVisual(_visibleMoveCount + 1);
    goOn(StateBoosterLoop);
  } else if (state == StateBoosterLoop) {
    PlayAddMovesAudio(++_loopCount);
    UpdateVisual(_visibleMoveCount + 1);
    goOn(_loopCount < BoosterLoops ? StateBoosterLoop : StateBoosterOutro);
  } else if (state == StateBoosterOutro) {
    _isAnimating = false;
    CheckMovesUpdateQueue();
  }
}

// Callers clear `_isAnimating` first; otherwise `UpdateMoves` would put the number back at the end
// of the queue.
void MovesHudView::CheckMovesUpdateQueue() {
  if (_movesUpdateQueue.empty() || !_queueIsActive) return;
  const int moves = _movesUpdateQueue.front();
  _movesUpdateQueue.pop_front();
  UpdateMoves(moves);
  // No animation follows an unchanged number, so the queue has to continue here.
  if (!_isAnimating) CheckMovesUpdateQueue();
}

void MovesHudView::PlayAddMovesAudio(int count) {
  if (count >= 1 && count <= 5) BaseAudioManager::PlayAudio("sfx_game_addmoves" + std::to_string(count));
}
