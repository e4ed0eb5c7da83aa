#pragma once

#include <string>
#include <vector>

#include "presentation/popups/PopupOpenings.h"

struct DeliveryTaskReward;
class ClaimBoosterTutorialPopup;
class DeliveryTaskRewardPopup;
class MissionSkipPopup;
class Static3PanelTutorialPopup;

/// Missions and tutorials. Defined beside the popups.
class MissionPopups : public PopupOpenings {
 public:
  /// The rewards are given when they are claimed; the action runs after that.
  static DeliveryTaskRewardPopup* OpenDeliveryTaskRewardPopup(DeliveryTaskReward reward,
                                                              Action onClaimAction);
  static MissionSkipPopup* OpenMissionSkipPopup(float price, Action onPurchaseSuccess);
  /// The action runs when the popup closes.
  static Static3PanelTutorialPopup* OpenStatic3PanelTutorialPopup(const std::string& id, Action onClick);
  static Popup* OpenAnimatedPanelTutorialPopup(const std::string& id, Action onClick);
  /// A gift. The action remembers that it was given, and is kept together with it.
  static ClaimBoosterTutorialPopup* OpenClaimBoostersTutorialPopup(const std::string& boosterId,
                                                                   int amountGiven, bool includeFake,
                                                                   Action onClick);
};
