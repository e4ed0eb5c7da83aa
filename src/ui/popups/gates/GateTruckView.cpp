/*
 * Plays the truck's drive and, when the move state exits, puts the container at the target and
 * runs the callback.
 */
#include "ui/popups/gates/GateTruckView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"

void GateTruckView::Describe(Fields& fields) {
  fields("Container", Container, FieldRule::Required);
  fields("Animate", Animate, FieldRule::Required);
}

void GateTruckView::OnEnable() {
  _queuedCompletion = nullptr;
  _exits = Animate->StateExit.Listen([this](int state) { HandleStateExit(state); });
}

void GateTruckView::RefreshPosition(Vec2 position) {
  // Cleared before Play, since leaving the move state would otherwise complete the cancelled
  // drive.
  _queuedCompletion = nullptr;
  Container->SetAnchoredPosition({position.X, Container->AnchoredPosition().Y});
  Animate->Play(StateIdle);
}

void GateTruckView::MoveToPosition(Vec2 position, Action callback) {
  Animate->Play(StateMove);
  _queuedCompletion = [this, position, callback = std::move(callback)] {
    RefreshPosition(position);
    SafeInvoke(callback);
  };
}

void GateTruckView::HandleStateExit(int state) {
  // Moved out first, because the completion calls RefreshPosition, which clears the member.
  if (state == StateMove) SafeInvoke(std::exchange(_queuedCompletion, nullptr));
}
