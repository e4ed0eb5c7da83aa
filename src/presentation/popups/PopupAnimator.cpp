/*
 * Plays an animator state by its hash and holds a single completion, which runs when the close
 * state is left, when the wanted state is missing, or when `Finish` is called early.
 */
#include "presentation/popups/PopupAnimator.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"

namespace {
const Logger logger("PopupAnimator");
}

void PopupAnimator::Describe(Fields& fields) {
  fields("Animate", Animate);
  fields("OptionalEnter", OptionalEnter);
  fields("OptionalExit", OptionalExit);
}

void PopupAnimator::InitializeAnimator() {
  StateOpen = Animator::Hash(OptionalEnter.empty() ? "PopUp_Dropdown" : OptionalEnter);
  StateClose = Animator::Hash(OptionalExit.empty() ? "PopUp_Pullup" : OptionalExit);
  // Assigning replaces the previous subscription, so the repeated calls from `PlayAnimation` don't
  // add up.
  if (Animate) _exits = Animate->StateExit.Listen([this](int state) { HandleStateExit(state); });
}

void PopupAnimator::PlayAnimation(State state, Action completion) {
  InitializeAnimator();
  if (completion) _queuedCompletion = std::move(completion);
  const int wanted = state == State::Close ? StateClose : StateOpen;
  if (!Animate || !Animate->HasState(wanted)) {
    logger.Debug("Animate is Null");
    return Finish();
  }
  Animate->Play(wanted);
}

void PopupAnimator::HandleStateExit(int state) {
  // The animator must leave the close state, otherwise the completion keeps waiting.
  if (state == StateClose) Finish();
}

void PopupAnimator::Finish() {
  // Cleared before the call, so that it can't run twice and may queue a new one.
  SafeInvoke(std::exchange(_queuedCompletion, nullptr));
}
