#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

/// The star meter: rises smoothly to what the score is worth, and never falls.
class StarsHudView : public Component {
 public:
  static constexpr const char* ClassName = "StarsHudView";
  /// What the animator blends by, from 0 to 1.
  static constexpr const char* Blend = "Blend";

  Handle<::Animator> Animator;
  /// A second.
  float SpeedModifier = 0.65f;

  void Describe(Fields& fields) override;
  /// The fraction is the way to the next star.
  void AnimateStars(int stars, float fraction);

 protected:
  void OnFrame() override;

 private:
  float _targetThreshold = 0;
};
