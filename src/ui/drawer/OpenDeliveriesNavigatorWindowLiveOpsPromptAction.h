#pragma once

#include "liveops/events/LiveOpsPromptAction.h"

/// Opens the delivery window of the map's drawer. Only works on the map.
class OpenDeliveriesNavigatorWindowLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "OpenDeliveriesNavigatorWindowLiveOpsPromptAction";
  OpenDeliveriesNavigatorWindowLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};
