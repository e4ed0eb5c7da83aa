#pragma once

#include <functional>
#include <string>

#include "presentation/popups/PopupOpenings.h"

class ProblemOkPopup;
class SimpleInfoPopup;

/// What went wrong, in a friendly way. Defined beside the popups.
class ProblemPopups : public PopupOpenings {
 public:
  static ProblemOkPopup* OpenProblemOkPopup(const std::string& titleKey, const std::string& messageKey,
                                            const std::string& buttonTextKey,
                                            std::function<void(ProblemOkPopup&)> okAction);
  /// With the usual message unless a key is given.
  static void ShowGeneralErrorPopup(const std::string& customMessageKey = "");
  /// Leads to a page outside of the game. Where no browser opens, the player is told so.
  static void OpenPage(const std::string& address);
  static SimpleInfoPopup* ShowNoInternetPopup() { return OpenSimplePopup("DisconnectPopup"); }
};
