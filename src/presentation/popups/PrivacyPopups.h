#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

/// Popups for the player's personal data: requesting a copy, and deletion. Implemented next to the popups.
class PrivacyPopups : public PopupOpenings {
 public:
  /// The menu that leads to the others.
  static Popup* OpenGDPRDataPopup();
  static Popup* OpenGDPRRequestSubmitPopup();
  /// Requests the status unless it is given.
  static Popup* OpenGDPRRequestStatusPopup(const std::string& overrideStatus = "");
  static Popup* OpenGDPRDeleteRequestPopup();
  static Popup* OpenGDPRDeleteConfirmPopup();
  static Popup* OpenGDPRDeleteGoodbyePopup();
};
