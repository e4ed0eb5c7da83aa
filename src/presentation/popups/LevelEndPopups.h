#pragma once

#include <memory>
#include <string>

#include "presentation/popups/PopupOpenings.h"

class ShopNodeProfile;

/// Popups for the result of a level. Implemented in the popups' source files.
class LevelEndPopups : public PopupOpenings {
 public:
  /// tutorialIdea: concept of the tutorial that explains the mystery box when the player leaves the level.
  /// Usually empty.
  static Popup* OpenWonPopup(int previousScore, int score, int stars, const std::string& tutorialIdea = "");
  static Popup* OpenLostPopup(bool leftBeforePlaying);
  static Popup* OpenWonShopLevelPopup(std::shared_ptr<ShopNodeProfile> shop, int score);
  static Popup* OpenLostShopPopup(std::shared_ptr<ShopNodeProfile> shop, bool leftBeforePlaying,
                                  const std::string& levelId);
};
