#pragma once

#include <functional>
#include <string>

#include "presentation/popups/PopupOpenings.h"

class ProblemOkPopup;
class SimpleInfoPopup;

/// Error messages for players. Implemented in the popups' source files.
class ProblemPopups : public PopupOpenings {
 public:
  static ProblemOkPopup* OpenProblemOkPopup(const std::string& titleKey, const std::string& messageKey,
                                            const std::string& buttonTextKey,
                                            std::function<void(ProblemOkPopup&)> okAction);
  /// Without a key the standard message is shown.
  static void ShowGeneralErrorPopup(const std::string& customMessageKey = "");
  /// Opens a web page. If no browser can be opened, tells the player.
  static void OpenPage(const std::string& address);
  static SimpleInfoPopup* ShowNoInternetPopup() { return OpenSimplePopup("DisconnectPopup"); }
};
