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
  static SimpleInfoPopup* ShowNoInternetPopup() { return OpenSimplePopup("DisconnectPopup"); }
};
