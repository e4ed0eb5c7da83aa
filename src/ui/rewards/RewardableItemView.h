#pragma once

#include <string>

#include "engine/animation/Animator.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "framework/economy/RewardGrant.h"

/// A reward with its picture, amount and name.
class RewardableItemView : public Component {
 public:
  static constexpr const char* ClassName = "RewardableItemView";
  // All members except the icon are optional.
  Handle<Animator> DisplayAnimator;
  Handle<UiImage> Icon;
  /// For rewards that are unlimited for a certain time.
  Handle<UiImage> InfinitySymbol;
  Handle<Label> AmountLbl, DescriptionLbl;
  bool DisplayAmountInDescription = false;
  std::string RewardId;

  void Describe(Fields& fields) override;
  void Populate(const RewardGrant& reward);
  /// Returns the amount or, for timed rewards, the duration.
  static std::string GetAmount(const RewardGrant& reward);
  /// For example "3 x Scoops", or only the name.
  static std::string GetDescription(const std::string& rewardId, int rewardAmount,
                                    bool displayAmountInDescription);
  /// Starts the entrance animation.
  void PlayDisplayAnimation();
};
