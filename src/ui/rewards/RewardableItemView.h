#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "framework/economy/RewardGrant.h"

/// One reward: its picture, how much of it, and its name in words.
class RewardableItemView : public Component {
 public:
  static constexpr const char* ClassName = "RewardableItemView";
  // All but the icon are optional.
  Handle<Animator> DisplayAnimator;
  Handle<UiImage> Icon;
  /// Of rewards that last for a while.
  Handle<UiImage> InfinitySymbol;
  /// The amount, or how long it lasts.
  Handle<Label> AmountLbl, DescriptionLbl;
  bool DisplayAmountInDescription = false;
  std::string RewardId;

  void Describe(Fields& fields) override;
  void Populate(const RewardGrant& reward);
  /// As "3 x Scoop", or the name alone.
  static std::string GetDescription(const std::string& rewardId, int rewardAmount,
                                    bool displayAmountInDescription);
  /// Floats in.
  void PlayDisplayAnimation();
};
