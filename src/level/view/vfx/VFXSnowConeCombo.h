#pragma once

#include "engine/skeleton/SkeletonRenderer.h"
#include "level/view/vfx/VFXView.h"

/// Two powerups as one: gathers in the middle of the board before the cells are hit.
class VFXSnowConeCombo : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXSnowConeCombo";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeStart = 0.5f;
  // From the start.
  float DelayUntilNextStep = 1.25f;
  float DelayUntilDestroyEffect = 2;
  float DurationOfGathering = 1;
};

/// With a character, which shows itself in a skin of its own.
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
  /// Until the skeleton is there to wear it.
  std::string _identifier;
};

/// In the skin of the colour that it spreads.
class VFXFacepopSnowCombo : public VFXFacepopCombo {
 public:
  static constexpr const char* ClassName = "VFXFacepopSnowCombo";
  std::string ConvertId(const std::string& matchIdentifier) const override;
};

/// The whole screen turns white for a moment.
class VFXScreenFlash : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXScreenFlash";
  static constexpr float Duration = 0.06f;
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  Handle<::Animator> Animator;
  Handle<SpriteRenderer> Flash;
};
