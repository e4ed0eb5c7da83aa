#pragma once

#include <functional>
#include <vector>

#include "engine/animation/Animator.h"

/// The stars of a level, either static or animated one by one.
class StarsAchievedPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "StarsAchievedPopupComponentView";
  /// Runs an action after a number of seconds.
  using Delayer = std::function<void(std::function<void()> action, float seconds)>;

  std::vector<Handle<Animator>> StarAnimators;
  float DelayBeforeAnimation = 1.5f;
  float DelayBetweenEach = 0.5f;

  void Describe(Fields& fields) override;
  /// Returns the approximate duration of the animation in seconds.
  float PopulateWithStarsAchieved(bool shouldAnimate, int stars, const Delayer& delayer);
};
