#pragma once

#include <functional>
#include <string>

#include "presentation/popups/PopupOpenings.h"

class BannerPopup;
class ForceUpdatePopup;
class ProblemOkPopup;
class SimpleInfoPopup;

/// Problems, and words that need no answer. Defined beside the popups.
class GeneralPopups : public PopupOpenings {
 public:
  static ProblemOkPopup* OpenProblemOkPopup(const std::string& titleKey, const std::string& messageKey,
                                            const std::string& buttonTextKey,
                                            std::function<void(ProblemOkPopup&)> okAction);
  /// With the usual message unless a key is given.
  static void ShowGeneralErrorPopup(const std::string& customMessageKey = "");
  static SimpleInfoPopup* ShowNoInternetPopup() { return OpenSimplePopup("DisconnectPopup"); }
  /// Null while one is displayed.
  static ForceUpdatePopup* OpenForcedUpdateAvailablePopup();
  /// The action runs when the banner has gone.
  static BannerPopup* DisplayBannerAfterDelay(const std::string& key, const std::string& textKey, float delay,
                                              Action completion);
};
