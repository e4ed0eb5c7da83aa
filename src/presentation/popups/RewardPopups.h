#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

struct MysteryBoxRewardResult;

/// Popups for rewards. Implemented in the popups' source files.
class RewardPopups : public PopupOpenings {
 public:
  /// Shows a mystery box for the player to open. Its contents are granted however the popup is closed. The
  /// action runs afterwards.
  static Popup* OpenMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  /// Creates the same popup, to be shown by the caller. Returns null if it can't be created; the contents are
  /// then granted immediately.
  static Popup* GetMysteryBoxOpenPopup(std::shared_ptr<const MysteryBoxRewardResult> box, Action onClaimed);
  static Popup* ShowGainDiamondFragmentPopup(bool isWorkingTowardsFirstDiamondBox, Action onCompletion);
};
