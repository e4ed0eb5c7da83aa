#pragma once

#include "presentation/popups/PopupOpenings.h"

/// Questions on the map after certain levels. Implemented next to the popups.
class QuestionPopups : public PopupOpenings {
 public:
  static Popup* OpenRateThisAppPopup();
  static Popup* OpenSendToCSPopup();
  static Popup* OpenNotificationsPermissionPopup();
};
