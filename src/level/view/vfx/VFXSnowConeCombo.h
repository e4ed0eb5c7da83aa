#pragma once

#include "engine/skeleton/SkeletonRenderer.h"
#include "level/view/vfx/VFXView.h"

/// Effect of two combined powerups or of a `RainbowChangerPowerup`. Moves to the centre of the board before
/// the cells are hit.
class VFXSnowConeCombo : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXSnowConeCombo";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeStart = 0.5f;
  // Seconds after the appearance. After `DelayUntilNextStep` the package may complete.
  float DelayUntilNextStep = 1.25f;
  float DelayUntilDestroyEffect = 2;
  float DurationOfGathering = 1;
};

/// Also shows a skeleton, whose skin `ConvertId` selects.
class VFXFacepopCombo : public VFXSnowConeCombo {
 public:
  static constexpr const char* ClassName = "VFXFacepopCombo";
  VFXFacepopCombo() { DelayBeforeStart = 1; }
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;
  virtual std::string ConvertId(const std::string& matchIdentifier) const { return "pell"; }

  Handle<SkeletonRenderer> Skeleton;

 protected:
  void OnFrame() override;

 private:
  /// Skin that is set once the skeleton is loaded. Empty afterwards.
  std::string _identifier;
};

/// The skin is named after the match identifier.
class VFXFacepopSnowCombo : public VFXFacepopCombo {
 public:
  static constexpr const char* ClassName = "VFXFacepopSnowCombo";
  std::string ConvertId(const std::string& matchIdentifier) const override;
};

/// The whole screen flashes white.
class VFXScreenFlash : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXScreenFlash";
  static constexpr float Duration = 0.06f;
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  Handle<::Animator> Animator;
  Handle<SpriteRenderer> Flash;
};
