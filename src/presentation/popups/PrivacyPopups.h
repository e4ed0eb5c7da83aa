#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

/// Popups for the player's personal data: requesting a copy, and deletion. Implemented in the popups' source
/// files.
class PrivacyPopups : public PopupOpenings {
 public:
  /// Menu from which the other popups are opened.
  static Popup* OpenGDPRDataPopup();
  static Popup* OpenGDPRRequestSubmitPopup();
  /// Without a status, the back end is asked for it.
  static Popup* OpenGDPRRequestStatusPopup(const std::string& overrideStatus = "");
  static Popup* OpenGDPRDeleteRequestPopup();
  static Popup* OpenGDPRDeleteConfirmPopup();
  static Popup* OpenGDPRDeleteGoodbyePopup();
};
