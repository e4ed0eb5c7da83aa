/*
 * Runs a video window by adding up the time watched and comparing it with the length. The buttons
 * and the back key choose between the confirmation and closing, and the frame update stops the
 * count while the confirmation is shown. Two callbacks report the end of the video and the closing
 * of the window.
 */
#include "sdk/ads/AdFilm.h"

#include <cmath>

#include "engine/core/Engine.h"
#include "engine/platform/Input.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/SafeInvoke.h"

void AdFilm::Describe(Fields& fields) {
  fields("Film", Film, FieldRule::Required);
  fields("Countdown", Countdown, FieldRule::Required);
  fields("CloseButton", CloseButton, FieldRule::Required);
  fields("CloseMark", CloseMark, FieldRule::Required);
  fields("Question", Question, FieldRule::Required);
  fields("StayButton", StayButton, FieldRule::Required);
  fields("LeaveButton", LeaveButton, FieldRule::Required);
}

void AdFilm::OnFirstFrame() {
  CloseButton->Clicked.ListenForever([this] { Leave(); });
  StayButton->Clicked.ListenForever([this] { Question->SetActive(false); });
  LeaveButton->Clicked.ListenForever([this] { Close(); });
  _backKey = GetEngine().GetInput().TakeBack(
      [this] { Question->IsSelfActive() ? Question->SetActive(false) : Leave(); });
}

void AdFilm::Leave() {
  const bool losesReward = IsRewarded && _seen < Length;
  losesReward ? Question->SetActive(true) : Close();
}

void AdFilm::OnFrame() {
  // The video is paused while the question is shown.
  Film->IsPaused = Question->IsSelfActive();
  if (Film->IsPaused || _seen >= Length) return;
  _seen += GetEngine().Time().UnscaledDelta;
  const bool isOver = _seen >= Length;
  // Rounded up: with 5.4 seconds left it shows 6, and 0 never appears.
  Countdown->Text = isOver ? "" : std::to_string(static_cast<int>(std::ceil(Length - _seen)));
  CloseMark->SetActive(isOver);
  if (isOver) SafeInvoke(std::exchange(OnSeen, nullptr));
}

void AdFilm::Close() {
  // Cleared before the call, so that a second Close can't report again.
  SafeInvoke(std::exchange(OnClosed, nullptr));
  Object().Destroy();
}
