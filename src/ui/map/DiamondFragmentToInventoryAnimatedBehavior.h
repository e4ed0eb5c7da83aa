#pragma once

#include "presentation/controls/BaseAnimatedBehavior.h"

/// The piece of a diamond that a completed shop gives, on its way to the inventory. Who shows it takes it
/// away after its whole duration.
class DiamondFragmentToInventoryAnimatedBehavior : public AnimatedBehavior {
 public:
  static constexpr const char* ClassName = "DiamondFragmentToInventoryAnimatedBehavior";
  float HoldAtShopDuration = 0.75f, TravelDuration = 1.75f, TotalAnimationDuration = 4;
  /// In the world.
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
