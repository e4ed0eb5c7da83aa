#pragma once

#include "presentation/controls/BaseAnimatedBehavior.h"

/// Fragment from a completed shop, flying to the inventory. Its creator removes it at the end of the
/// animation.
class DiamondFragmentToInventoryAnimatedBehavior : public AnimatedBehavior {
 public:
  static constexpr const char* ClassName = "DiamondFragmentToInventoryAnimatedBehavior";
  float HoldAtShopDuration = 0.75f, TravelDuration = 1.75f, TotalAnimationDuration = 4;
  /// World coordinates.
  Vec3 FinalPosition;

  void Describe(Fields& fields) override {
    AnimatedBehavior::Describe(fields);
    fields("HoldAtShopDuration", HoldAtShopDuration);
    fields("TravelDuration", TravelDuration);
    fields("TotalAnimationDuration", TotalAnimationDuration);
  }
  void InitializeAnimator() override {
    StateOpen = Animator::Hash("ANIM_UI_Meta2_PuzzlePieceCollect");
    HasCloseAnimation = false;
    AnimatedBehavior::InitializeAnimator();
  }
  void Display(Action completion) override {
    AnimatedBehavior::Display(std::move(completion));
    Delay([this] { MoveItem(GetTransform(), FinalPosition, TravelDuration, nullptr, 0); },
          HoldAtShopDuration);
  }
};
