#pragma once

#include <memory>
#include <string>

#include "presentation/popups/PopupOpenings.h"

class ShopNodeProfile;

/// How a level ended. Defined beside the popups.
class LevelEndPopups : public PopupOpenings {
 public:
  /// The idea is what a tutorial may explain when the player leaves the level; mostly empty.
  static Popup* OpenWonPopup(int previousScore, int score, int stars, const std::string& tutorialIdea = "");
  static Popup* OpenLostPopup(bool leftBeforePlaying);
  static Popup* OpenWonShopLevelPopup(std::shared_ptr<ShopNodeProfile> shop, int score);
  static Popup* OpenLostShopPopup(std::shared_ptr<ShopNodeProfile> shop, bool leftBeforePlaying,
                                  const std::string& levelId);
};
