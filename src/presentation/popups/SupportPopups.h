#pragma once

#include "presentation/popups/PopupOpenings.h"

/// Help: answers to what is often asked, and letters to the team. Defined beside the popups.
class SupportPopups : public PopupOpenings {
 public:
  static Popup* OpenHelpPopup();
  static Popup* OpenConversationPopup();
};
