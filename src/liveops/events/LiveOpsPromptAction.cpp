/*
 * Wraps the concrete action of a tap: the click is sent to analytics, then DoAction runs and its
 * result is turned into the decision whether the prompt closes.
 */
#include "liveops/events/LiveOpsPromptAction.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"

void LiveOpsPromptAction::StartAction(const LiveOpsEventTracker& tracker, Completion completion) {
  AnalyticsEventService::Send(KQAnalyticsEventOptions::MessagesClick,
                              {{KQAnalyticsParameterOptions::MessageId, tracker.Id.Key},
                               {KQAnalyticsParameterOptions::ActionId, Name}});
  // Once the rewards were received, another tap closes the prompt.
  const bool staysOpen = KeepOpenOnClick && !IsSpent(tracker);
  // staysOpen is fixed before the action runs, because the action may spend itself. The tap that
  // collects a reward thus still leaves the prompt open.
  DoAction(tracker, [completion = std::move(completion), staysOpen](bool success) {
    if (completion) completion(success && !staysOpen);
  });
}

void LiveOpsPromptAction::Describe(Fields& fields) {
  ExtendableProfile::Describe(fields);
  fields("Name", Name);
  fields("KeepOpenOnClick", KeepOpenOnClick);
}
