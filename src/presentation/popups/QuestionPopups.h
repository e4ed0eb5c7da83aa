#pragma once

#include "presentation/popups/PopupOpenings.h"

/// Popups that ask for a rating, for feedback, or for permission to send notifications. Implemented in the
/// popups' source files.
class QuestionPopups : public PopupOpenings {
 public:
  static Popup* OpenRateThisAppPopup();
  static Popup* OpenSendToCSPopup();
  static Popup* OpenNotificationsPermissionPopup();
};
