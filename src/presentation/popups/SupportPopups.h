#pragma once

#include "presentation/popups/PopupOpenings.h"

/// Popups for frequently asked questions and for messages to support. Implemented in the popups' source
/// files.
class SupportPopups : public PopupOpenings {
 public:
  static Popup* OpenHelpPopup();
  static Popup* OpenConversationPopup();
};
