/*
 * Effects that set DoesStayAlive in Setup. Two of them then end themselves after a delay from
 * their described fields; the fire starts no timer, so its end has to come from elsewhere.
 */
#include "level/view/vfx/VFXBasicAnimation.h"

void VFXBasicAnimation::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("DestroyAnimationAfterDelay", DestroyAnimationAfterDelay);
}

void VFXBasicAnimation::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  DoesStayAlive = true;
  Delay([this] { ForceDestroy(); }, DestroyAnimationAfterDelay);
}

void VFXBakedAlaskaFire::Setup(const VFXInputPtr& input) {
  VFXView::Setup(input);
  DoesStayAlive = true;
}

void VFXSnowClearView::Describe(Fields& fields) {
  VFXView::Describe(fields);
  fields("DelayUntilDestroyEffect", DelayUntilDestroyEffect);
}

void VFXSnowClearView::Setup(const VFXInputPtr&) {
  DoesStayAlive = true;
  Delay([this] { ForceDestroy(); }, DelayUntilDestroyEffect);
}
