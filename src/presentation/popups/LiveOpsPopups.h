#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

class LiveOpsEventTracker;
class LiveOpsPrompt;

/// The messages of events. Defined beside the popups.
class LiveOpsPopups : public PopupOpenings {
 public:
  /// Chooses the popup by the prompt's class. Null when the prompt has nothing to show.
  static Popup* OpenLiveOpsPopup(const LiveOpsEventTracker& tracker,
                                 const std::shared_ptr<LiveOpsPrompt>& prompt);
};
