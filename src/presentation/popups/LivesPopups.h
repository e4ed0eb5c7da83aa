#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class SimpleInfoPopup;

/// Popups about lives. Implemented in the popups' source files.
class LivesPopups : public PopupOpenings {
 public:
  /// Offers ways to get lives. onObtained runs after the player has got lives through this popup.
  static Popup* OpenBuyMoreLivesPopup(const std::string& source, Action onObtained = nullptr,
                                      Action onFailed = nullptr);
  static SimpleInfoPopup* OpenLivesAlreadyFullPopup() { return OpenSimplePopup("LivesFullPopup"); }
  static void ShowLivesFullBanner(Action afterBannerDismissalAction);
};
