#pragma once

#include "presentation/popups/PopupOpenings.h"

/// Popups for frequently asked questions and for messages to support. Implemented next to the popups.
class SupportPopups : public PopupOpenings {
 public:
  static Popup* OpenHelpPopup();
  static Popup* OpenConversationPopup();
};
