#pragma once

#include "liveops/events/LiveOpsPromptAction.h"

/// Opens the deliveries in the map's drawer. Works on the map only.
class OpenDeliveriesNavigatorWindowLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "OpenDeliveriesNavigatorWindowLiveOpsPromptAction";
  OpenDeliveriesNavigatorWindowLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};
