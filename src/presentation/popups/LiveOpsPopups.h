#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

class LiveOpsEventTracker;
class LiveOpsPrompt;

/// Messages of live events. Implemented in the popups' source files.
class LiveOpsPopups : public PopupOpenings {
 public:
  /// The class of the prompt determines the popup. Returns null if there is nothing to show.
  static Popup* OpenLiveOpsPopup(const LiveOpsEventTracker& tracker,
                                 const std::shared_ptr<LiveOpsPrompt>& prompt);
};
