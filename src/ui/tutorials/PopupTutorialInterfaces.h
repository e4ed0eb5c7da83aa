#pragma once

#include <string>

class Button;
class RewardableItemView;

/// A popup with a button that tutorials point at.
class IPopupButtonTutorial {
 public:
  virtual ~IPopupButtonTutorial() = default;
  virtual Button* GetButtonForTutorial() const = 0;
};

/// A popup with rewards that tutorials point at.
class IMysteryBoxRewardTutorialHighlight {
 public:
  virtual ~IMysteryBoxRewardTutorialHighlight() = default;
  /// Null when it isn't shown.
  virtual RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const = 0;
};
