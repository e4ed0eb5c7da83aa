#include "liveops/events/LiveOpsPromptAction.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"

void LiveOpsPromptAction::StartAction(const LiveOpsEventTracker& tracker, Completion completion) {
  AnalyticsEventService::Send(KQAnalyticsEventOptions::MessagesClick,
                              {{KQAnalyticsParameterOptions::MessageId, tracker.Id.Key},
                               {KQAnalyticsParameterOptions::ActionId, Name}});
  DoAction(tracker, [completion = std::move(completion), staysOpen = KeepOpenOnClick](bool success) {
    if (completion) completion(success && !staysOpen);
  });
}

void LiveOpsPromptAction::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("Name", Name);
  fields("KeepOpenOnClick", KeepOpenOnClick);
}
