/*
 * Maps a boss's number and the defeated count to an animator state, and runs a completion when
 * that state exits.
 */
#include "ui/popups/gates/GateLevelSelectView.h"

#include "framework/core/SafeInvoke.h"
#include "meta/progress/GateProgressProfile.h"

void GateLevelSelectView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
}

void GateLevelSelectView::OnEnable() {
  _onCompletion = nullptr;
  _exits = Animate->StateExit.Listen([this](int state) { HandleStateExit(state); });
}

void GateLevelSelectView::Populate(int levelNumber, int currentLevelsDefeated) {
  // With 1 defeated, level 0 is complete, 1 unlocked and 2 locked.
  int state = StateComplete;
  if (levelNumber > currentLevelsDefeated) state = StateLocked;
  if (levelNumber == currentLevelsDefeated) {
    state = levelNumber + 1 == GateProgressProfile::MaxNumberLevels ? StateBossUnlocked : StateUnlocked;
  }
  Play(state, true);
}

void GateLevelSelectView::Play(int state, bool immediate, Action onComplete) {
  // StateExit of the replaced state must not run the completion.
  _onCompletion = nullptr;
  Animate->Play(state, 0, immediate ? 1 : 0);
  _state = state;
  _onCompletion = std::move(onComplete);
}

void GateLevelSelectView::HandleStateExit(int state) {
  // The member is emptied before the call, so a completion may call Play and queue a new one.
  if (state == _state) SafeInvoke(std::exchange(_onCompletion, nullptr));
}
