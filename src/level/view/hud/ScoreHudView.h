#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Label.h"

/// One digit of the score; the score's view flips it.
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

/// The score as a row of digits, of which only those flip that change.
class ScoreHudView : public Component {
 public:
  static constexpr const char* ClassName = "ScoreHudView";
  int NumberOfDigits = 9;
  std::shared_ptr<ObjectTemplate> PrefabDigitPanel;
  Handle<EngineObject> DigitArea;
  /// Shows every number on the way.
  bool ShouldTickByOne = false;

  void Describe(Fields& fields) override;
  void UpdateScore(int score);
  /// Counted from the right.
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
