/*
 * Carries the alpha of a skeleton in the X component of a vector, so that the vector animation can
 * fade it through `EditVectorTo` and `ReadVector`.
 */
#pragma once

#include "presentation/animation/TransformVectorAnimation.h"
#include "presentation/skeletons/SpineDisplayAdapter.h"

/// Fades a skeleton. `Skel` can be set until the animation starts.
class SpineAlphaAnimation : public TransformVectorAnimation {
 public:
  SpineAlphaAnimation(std::weak_ptr<SpineDisplayAdapter> skel, float from, float to, float duration,
                      std::string key, ::Curve curve = {})
      : TransformVectorAnimation(Vec3(from, 0), Vec3(to, 0), duration, std::move(key), std::move(curve)),
        Skel(std::move(skel)) {}
  SpineAlphaAnimation(std::weak_ptr<SpineDisplayAdapter> skel, float to, float duration, std::string key,
                      ::Curve curve = {})
      : TransformVectorAnimation({}, Vec3(to, 0), duration, std::move(key), std::move(curve)),
        Skel(std::move(skel)) {}
  void Detach() override {
    TransformVectorAnimation::Detach();
    Skel.reset();
  }

  // Weak, so a running fade doesn't keep the adapter alive. Once the adapter is gone, writes are
  // skipped.
  std::weak_ptr<SpineDisplayAdapter> Skel;

 protected:
  void EditVectorTo(Vec3 value) override {
    if (const auto adapter = Skel.lock()) adapter->SetAlpha(value.X);
  }
  Vec3 ReadVector() const override {
    const auto adapter = Skel.lock();
    const ::Skeleton* skeleton = adapter ? adapter->Skel() : nullptr;
    // Without an adapter or a skeleton, the alpha reads as 1, fully opaque. Y is unused and stays
    // 0.
    return {skeleton ? skeleton->Color.A : 1, 0};
  }
};
