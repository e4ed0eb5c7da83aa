#pragma once

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

/// The star meter. Rises smoothly to the current score and never falls.
class StarsHudView : public Component {
 public:
  static constexpr const char* ClassName = "StarsHudView";
  /// Animator parameter, from 0 to 1.
  static constexpr const char* Blend = "Blend";

  Handle<::Animator> Animator;
  /// Change of `Blend` per second.
  float SpeedModifier = 0.65f;

  void Describe(Fields& fields) override;
  /// fraction: progress towards the next star.
  void AnimateStars(int stars, float fraction);

 protected:
  void OnFrame() override;

 private:
  float _targetThreshold = 0;
};
