#pragma once

#include <string>

#include "presentation/popups/PopupOpenings.h"

/// The player's say over his own data: a copy of it, or its end. Defined beside the popups.
class PrivacyPopups : public PopupOpenings {
 public:
  /// The way in to the others.
  static Popup* OpenGDPRDataPopup();
  static Popup* OpenGDPRRequestSubmitPopup();
  /// Asks for the status unless one is given.
  static Popup* OpenGDPRRequestStatusPopup(const std::string& overrideStatus = "");
  static Popup* OpenGDPRDeleteRequestPopup();
  static Popup* OpenGDPRDeleteConfirmPopup();
  static Popup* OpenGDPRDeleteGoodbyePopup();
};
