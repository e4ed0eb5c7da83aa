#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Label.h"

/// A digit of the score. Flipped by ScoreHudView.
class DigitHudView : public Component {
 public:
  static constexpr const char* ClassName = "DigitHudView";
  Handle<Animator> Animate;
  Handle<Label> Lbl;
  std::string VisibleValue, NextValue;
  bool IsPlaying = false;

  void Describe(Fields& fields) override;
  void ChangeDigitToNextValue();
};

/// Shows the score as a row of digits. Only digits that change are flipped.
class ScoreHudView : public Component {
 public:
  static constexpr const char* ClassName = "ScoreHudView";
  int NumberOfDigits = 9;
  std::shared_ptr<ObjectTemplate> PrefabDigitPanel;
  Handle<EngineObject> DigitArea;
  /// If set, the score counts in steps of one.
  bool ShouldTickByOne = false;

  void Describe(Fields& fields) override;
  void UpdateScore(int score);
  /// From right to left.
  const std::vector<Handle<DigitHudView>>& DigitObjects() const { return _digitObjects; }

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void AnimateScore(int score);
  void BeginTickByOneAnimation();
  void AttemptScoreAnimation();
  void ApplyStateToDigit(DigitHudView& digit, int state);
  bool AreAnyDigitsPlaying() const;

  std::vector<Handle<DigitHudView>> _digitObjects;
  int _visibleScore = -1, _nextScore = 0;
  std::deque<int> _scoreTickQueue;
  std::vector<Subscription> _exits;
};
