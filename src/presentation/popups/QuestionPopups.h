#pragma once

#include "presentation/popups/PopupOpenings.h"

/// What is asked on the map after some levels. Defined beside the popups.
class QuestionPopups : public PopupOpenings {
 public:
  static Popup* OpenRateThisAppPopup();
  static Popup* OpenSendToCSPopup();
  static Popup* OpenNotificationsPermissionPopup();
};
