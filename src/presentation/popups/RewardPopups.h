#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

struct MysteryBoxRewardResult;

/// Popups for rewards. Implemented next to the popups.
class RewardPopups : public PopupOpenings {
 public:
  /// Shows an opened box. Its contents are granted however the popup is closed. The action runs afterwards.
  static Popup* OpenMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  /// Like above, but shown by the caller. Null if it can't be shown; the contents have then already been
  /// granted.
  static Popup* GetMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  static Popup* ShowGainDiamondFragmentPopup(bool isWorkingTowardsFirstDiamondBox, Action onCompletion);
};
