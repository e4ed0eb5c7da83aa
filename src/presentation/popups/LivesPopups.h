#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

class SimpleInfoPopup;

/// Lives, and the way to more of them. Defined beside the popups.
class LivesPopups : public PopupOpenings {
 public:
  /// The way to more lives. `onObtained` runs once there is one.
  static Popup* OpenBuyMoreLivesPopup(const std::string& source, Action onObtained = nullptr,
                                      Action onFailed = nullptr);
  static SimpleInfoPopup* OpenLivesAlreadyFullPopup() { return OpenSimplePopup("LivesFullPopup"); }
  static void ShowLivesFullBanner(Action afterBannerDismissalAction);
};
