#pragma once

#include <string>
#include <vector>

#include "presentation/popups/PopupOpenings.h"

struct DeliveryTaskReward;
class ClaimBoosterTutorialPopup;
class DeliveryTaskRewardPopup;
class MissionSkipPopup;
class Static3PanelTutorialPopup;

/// Popups of missions and tutorials. Implemented in the popups' source files.
class MissionPopups : public PopupOpenings {
 public:
  /// Rewards are granted when they are claimed. The action runs afterwards.
  static DeliveryTaskRewardPopup* OpenDeliveryTaskRewardPopup(DeliveryTaskReward reward,
                                                              Action onClaimAction);
  static MissionSkipPopup* OpenMissionSkipPopup(float price, Action onPurchaseSuccess);
  /// The action runs when the popup closes.
  static Static3PanelTutorialPopup* OpenStatic3PanelTutorialPopup(const std::string& id, Action onClick);
  static Popup* OpenAnimatedPanelTutorialPopup(const std::string& id, Action onClick);
  /// Gives the player boosters. The action records the gift, and both are saved together.
  static ClaimBoosterTutorialPopup* OpenClaimBoostersTutorialPopup(const std::string& boosterId,
                                                                   int amountGiven, bool includeFake,
                                                                   Action onClick);
};
