#pragma once

#include "engine/skeleton/SkeletonPlayer.h"
#include "engine/widgets/UiElement.h"

/// A skeleton on a canvas. Its origin is the rectangle's pivot.
class UiSkeleton : public UiElement, public SkeletonPlayer {
 public:
  static constexpr const char* ClassName = "UiSkeleton";

  UiSkeleton() { TakesTouches = false; }
  void Draw(const UiPaint& paint) override;
  Affine SkeletonToWorld() const override { return GetTransform().ToWorld(); }
  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { Initialize(); }
  void OnAnimate() override;
};
