#pragma once

#include "level/view/vfx/VFXView.h"

// Effects that don't end with their particles.

class VFXBasicAnimation : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXBasicAnimation";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DestroyAnimationAfterDelay = 0;
};

/// Burns until the element that it is attached to plays another animation or is removed.
class VFXBakedAlaskaFire : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXBakedAlaskaFire";
  void Setup(const VFXInputPtr& input) override;
};

/// Ignores `ExtensionData`.
class VFXSnowClearView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXSnowClearView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayUntilDestroyEffect = 3;
};
