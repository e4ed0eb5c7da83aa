/*
 * Shows a score on separate digit panels and flips those whose value changes. `UpdateScore` stores
 * the target, `AnimateScore` hands each digit its next value, and the animator's state exits lead
 * to `ApplyStateToDigit`, which swaps the text and ends the flip. A new score starts only when no
 * digit is playing. Until then it waits in `_nextScore`, or in `_scoreTickQueue` if the score
 * counts by one.
 */
#include "level/view/hud/ScoreHudView.h"

#include <algorithm>

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "engine/widgets/Layout.h"

namespace {
const int StatePlay = Animator::Hash("Out");
}

void DigitHudView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("Lbl", Lbl, FieldRule::Required);
}

// Leaves `NextValue` empty, which tells `ApplyStateToDigit` that the swap is done.
void DigitHudView::ChangeDigitToNextValue() {
  VisibleValue = std::exchange(NextValue, "");
  Lbl->Text = VisibleValue;
}

void ScoreHudView::Describe(Fields& fields) {
  fields("NumberOfDigits", NumberOfDigits);
  fields("PrefabDigitPanel", PrefabDigitPanel);
  fields("DigitArea", DigitArea);
  fields("ShouldTickByOne", ShouldTickByOne);
}

void ScoreHudView::OnCreate() {
  for (int i = 0; PrefabDigitPanel && DigitArea && i < NumberOfDigits; ++i) {
    // Groups of three digits, as in other texts: 11 180.
    if (i > 0 && (NumberOfDigits - i) % 3 == 0) {
      EngineObject& gap = GetEngine().Create("Gap", DigitArea.Get());
      gap.MakeRect();
      gap.AddComponent<LayoutSize>().Width = 5;
    }
    if (auto* digit = PrefabDigitPanel->Instantiate(DigitArea.Get()).GetComponent<DigitHudView>()) {
      _digitObjects.push_back(digit);
    }
  }
  // The panels are created from left to right. After the reversal, index 0 is the ones digit, as
  // `AnimateScore` expects.
  std::reverse(_digitObjects.begin(), _digitObjects.end());
}

// Listens to the digits made in `OnCreate`, so they have to exist by now. Old subscriptions are
// dropped first, so that no exit is handled twice.
void ScoreHudView::OnEnable() {
  _exits.clear();
  for (const auto& digit : _digitObjects) {
    _exits.push_back(digit->Animate->StateExit.Listen([this, digit](int state) {
      if (digit) ApplyStateToDigit(*digit, state);
    }));
  }
}

bool ScoreHudView::AreAnyDigitsPlaying() const {
  return std::any_of(_digitObjects.begin(), _digitObjects.end(),
                     [](const auto& digit) { return digit && digit->IsPlaying; });
}

// Without ticking, a score that arrives during a flip is only stored. If several arrive, just the
// latest is shown afterwards.
void ScoreHudView::UpdateScore(int score) {
  _nextScore = score;
  if (score == _visibleScore) return;
  if (ShouldTickByOne) {
    BeginTickByOneAnimation();
  } else if (!AreAnyDigitsPlaying()) {
    AnimateScore(score);
  }
}

void ScoreHudView::AnimateScore(int score) {
  _visibleScore = score;
  const std::string text = std::to_string(score);
  // A longer number would index past the last panel.
  if (text.size() > _digitObjects.size()) return;
  for (size_t i = 0; i < text.size(); ++i) {
    DigitHudView& digit = *_digitObjects[i];
    // Reads the text from its end. From 1180 to 1195, the ones digit flips to 5 and the tens digit
    // to 9, while both leading ones stay still.
    const std::string wanted(1, text[text.size() - 1 - i]);
    if (digit.VisibleValue == wanted || digit.NextValue == wanted) continue;
    digit.NextValue = wanted;
    if (std::exchange(digit.IsPlaying, true)) continue;
    digit.Animate->Play(StatePlay);
  }
}

// Continues from the last queued score, so no step is repeated. With 10 visible, 11 and 12 queued
// and a new score of 14, it adds 13 and 14. A lower score counts down.
void ScoreHudView::BeginTickByOneAnimation() {
  const int from = _scoreTickQueue.empty() ? _visibleScore : _scoreTickQueue.back();
  const int step = _nextScore > from ? 1 : -1;
  for (int value = from; value != _nextScore;) _scoreTickQueue.push_back(value += step);
  AttemptScoreAnimation();
}

// Takes one step. Neighboring scores differ in the ones digit, so a flip starts, and its end
// brings the next step through `ApplyStateToDigit`.
void ScoreHudView::AttemptScoreAnimation() {
  if (_scoreTickQueue.empty() || AreAnyDigitsPlaying()) return;
  const int score = _scoreTickQueue.front();
  _scoreTickQueue.pop_front();
  AnimateScore(score);
}

void ScoreHudView::ApplyStateToDigit(DigitHudView& digit, int state) {
  if (state == StatePlay) return digit.ChangeDigitToNextValue();
  // Ignores the exit of the idle state when a flip starts.
  if (!digit.NextValue.empty()) return;
  digit.IsPlaying = false;
  // Only the last digit to finish starts the next score, so flips of two scores never mix.
  if (AreAnyDigitsPlaying()) return;
  if (ShouldTickByOne) {
    AttemptScoreAnimation();
  } else if (_nextScore != _visibleScore) {
    AnimateScore(_nextScore);
  }
}
