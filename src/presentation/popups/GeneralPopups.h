#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class BannerPopup;
class ForceUpdatePopup;

/// Words that need no answer. Defined beside the popups.
class GeneralPopups : public PopupOpenings {
 public:
  /// Null while one is displayed.
  static ForceUpdatePopup* OpenForcedUpdateAvailablePopup();
  /// The action runs when the banner has gone.
  static BannerPopup* DisplayBannerAfterDelay(const std::string& key, const std::string& textKey, float delay,
                                              Action completion);
};
