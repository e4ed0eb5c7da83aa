#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class BannerPopup;
class ForceUpdatePopup;

/// Popups for required updates, and banners. Implemented in the popups' source files.
class GeneralPopups : public PopupOpenings {
 public:
  /// Returns null if it is already the current popup.
  static ForceUpdatePopup* OpenForcedUpdateAvailablePopup();
  /// The action runs when the banner starts to close.
  static BannerPopup* DisplayBannerAfterDelay(const std::string& key, const std::string& textKey, float delay,
                                              Action completion);
};
