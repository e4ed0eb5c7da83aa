#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

struct MysteryBoxRewardResult;

/// What the player has won. Defined beside the popups.
class RewardPopups : public PopupOpenings {
 public:
  /// An opened box. The player gets what is in it however the popup ends; the action runs after that.
  static Popup* OpenMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  /// The same, to be shown by the caller. Null when it can't be: then the player has got everything already.
  static Popup* GetMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  static Popup* ShowGainDiamondFragmentPopup(bool isWorkingTowardsFirstDiamondBox, Action onCompletion);
};
