#pragma once

#include <string>

class Button;
class RewardableItemView;

/// A popup with a button for tutorials to point at.
class IPopupButtonTutorial {
 public:
  virtual ~IPopupButtonTutorial() = default;
  virtual Button* GetButtonForTutorial() const = 0;
};

/// A popup with rewards for tutorials to highlight.
class IMysteryBoxRewardTutorialHighlight {
 public:
  virtual ~IMysteryBoxRewardTutorialHighlight() = default;
  /// Returns null if it isn't shown.
  virtual RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const = 0;
};
