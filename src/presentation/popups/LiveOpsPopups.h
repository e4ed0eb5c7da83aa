#pragma once

#include <memory>

#include "presentation/popups/PopupOpenings.h"

class LiveOpsEventTracker;
class LiveOpsPrompt;

/// Messages of live events. Implemented next to the popups.
class LiveOpsPopups : public PopupOpenings {
 public:
  /// The class of the prompt determines the popup. Null if there is nothing to show.
  static Popup* OpenLiveOpsPopup(const LiveOpsEventTracker& tracker,
                                 const std::shared_ptr<LiveOpsPrompt>& prompt);
};
