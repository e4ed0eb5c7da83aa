#pragma once

#include "level/view/vfx/VFXView.h"

/// Trail of an object that the boss shoots. Thins out on the way.
class VFXBossGunTrail : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXBossGunTrail";
  void Setup(const VFXInputPtr& input) override;

 private:
  Routine FadeEmission(float duration);
};

/// Particles in the colour of the piece that hit the boss.
class VFXHitTheBoss : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXHitTheBoss";
  void Setup(const VFXInputPtr& input) override;
};
