#include "liveops/events/PromptActions.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/QuestionPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "services/ads/AdsManager.h"
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"

namespace {

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;
using EntryPoints = LiveOpsMessageEntryPointOptions;

AnalyticsParameters MessageOf(const LiveOpsEventTracker& tracker) {
  return {{Parameters::MessageId, tracker.Id.Key}};
}

bool IsConnected() {
  return Services::Need<ISocialService>().IsLoggedIntoFacebook();
}

}  // namespace

void ExternalLinkLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  AnalyticsParameters parameters = MessageOf(tracker);
  parameters.Set(BaseAnalytics::Parameters::ItemName, Link);
  AnalyticsEventService::Send(Events::MessagesActionExternal, parameters);
  const auto leadsTo = [&](const char* kind) { return Link.starts_with(kind); };
  if (leadsTo("https://") || leadsTo("http://") || leadsTo("market://")) {
    ProblemPopups::OpenPage(Link);
  }
  done(true);
}

void ExternalLinkLiveOpsPromptAction::Describe(Fields& fields) {
  LiveOpsPromptAction::Describe(fields);
  fields("Link", Link);
}

bool FacebookConnectLiveOpsPromptAction::IsActionValid() const {
  return !IsConnected();
}

void FacebookConnectLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  const auto finish = [id = tracker.Id, done = std::move(done)] {
    // After cancelling, the player can try again.
    if (!IsConnected()) return;
    done(true);
    LiveOpsManager& events = Services::Need<LiveOpsManager>();
    const LiveOpsEventTracker event = events.GetTracker(id);
    if (event.Data) events.InvalidateEvent(event);
  };
  if (IsConnected()) return finish();
  SocialPopups::DoConnectToFacebookPopupFlow(EntryPoints::MessageFBConnect, finish);
}

void InterstitialAdLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  AnalyticsEventService::Send(Events::MessagesActionInterstitial, MessageOf(tracker));
  Services::Need<AdsManager>().DisplayNonRewardedInterstitialAd(
      tracker.Id.Key, EntryPoints::MessageInterstitial, std::move(done));
}

V4VCLiveOpsPromptAction::V4VCLiveOpsPromptAction() : RewardLiveOpsPromptAction(CLASS_ID, "Action_V4VC") {
  OverrideSource = EntryPoints::MessageV4VC;
}

void V4VCLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  const std::vector<RewardGrant> rewards = RewardExtension->GetRewards(tracker);
  SendEvent(Events::MessagesActionV4VC, tracker, rewards);
  // The prompt and this action may be destroyed before the end of the video.
  const auto self = std::make_shared<V4VCLiveOpsPromptAction>(*this);
  RewardedRewardedVideoAdDisplayer::ViewVideo(
      EntryPoints::MessageV4VC, rewards, [done] { done(false); },
      [self, tracker, done] {
        self->Award(tracker);
        done(true);
      });
}

void RateTheAppLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  AnalyticsEventService::Send(Events::MessagesActionRateApp, MessageOf(tracker));
  QuestionPopups::OpenRateThisAppPopup();
  done(true);
}
