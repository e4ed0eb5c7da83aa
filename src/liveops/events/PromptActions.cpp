/*
 * Implements what happens when a player taps a prompt's button: opening a link, connecting to
 * Facebook, watching an ad or rating the app. Each action reports through its completion, at once
 * or after a popup or video has finished. That report decides whether the prompt can close, so a
 * path that doesn't call it leaves the prompt open.
 */
#include "liveops/events/PromptActions.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/QuestionPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "services/ads/AdsManager.h"
#include "services/ads/RewardedRewardedVideoAdDisplayer.h"

namespace {

const Logger logger("LiveOpsPromptAction");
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

std::string ExternalLinkLiveOpsPromptAction::GetAddress() const {
  // Without "://", the whole text is taken as the scheme, so ordinary words give an empty address.
  std::string scheme = Link.substr(0, Link.find("://"));
  // The cast is needed because tolower is undefined for negative char values.
  for (char& letter : scheme) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  const bool isOpened = scheme == "https" || scheme == "http";
  // Only the scheme is lowercased. The rest is kept as written, because paths can be
  // case-sensitive.
  return isOpened ? scheme + Link.substr(scheme.size()) : "";
}

void ExternalLinkLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  AnalyticsParameters parameters = MessageOf(tracker);
  parameters.Set(BaseAnalytics::Parameters::ItemName, Link);
  AnalyticsEventService::Send(Events::MessagesActionExternal, parameters);
  if (const std::string address = GetAddress(); !address.empty()) {
    ProblemPopups::OpenPage(address);
  } else {
    logger.Warn("The message {0} has a link that isn't opened: \"{1}\"", tracker.Id.Key, Link);
  }
  // Reports success even if the link wasn't opened, so the player isn't stuck with a button that
  // does nothing.
  done(true);
}

void ExternalLinkLiveOpsPromptAction::Describe(Fields& fields) {
  LiveOpsPromptAction::Describe(fields);
  fields("Link", Link);
}

// For a player who is already connected, prompts that check their actions are invalid.
bool FacebookConnectLiveOpsPromptAction::IsActionValid() const {
  return !IsConnected();
}

void FacebookConnectLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  // Holds the id and the completion by value, because it may run after this method has returned.
  const auto finish = [id = tracker.Id, done = std::move(done)] {
    // After cancelling, the player can try again.
    if (!IsConnected()) return;
    done(true);
    LiveOpsManager& events = Services::Need<LiveOpsManager>();
    // Looks the event up again, since it may have changed while the popup was open. Without a
    // record there is nothing to invalidate.
    const LiveOpsEventTracker event = events.GetTracker(id);
    if (event.Data) events.InvalidateEvent(event);
  };
  if (IsConnected()) return finish();
  SocialPopups::DoConnectToFacebookPopupFlow(EntryPoints::MessageFBConnect, finish);
}

void InterstitialAdLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  AnalyticsEventService::Send(Events::MessagesActionInterstitial, MessageOf(tracker));
  // The completion is handed over, so the ads manager's report decides whether the prompt closes.
  Services::Need<AdsManager>().DisplayNonRewardedInterstitialAd(
      tracker.Id.Key, EntryPoints::MessageInterstitial, std::move(done));
}

V4VCLiveOpsPromptAction::V4VCLiveOpsPromptAction() : RewardLiveOpsPromptAction(CLASS_ID, "Action_V4VC") {
  OverrideSource = EntryPoints::MessageV4VC;
}

void V4VCLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  // Once the reward has been collected, a tap closes the prompt without another video.
  if (IsSpent(tracker)) return done(true);
  // The event's file may have another value.
  OverrideSource = EntryPoints::MessageV4VC;
  const std::vector<RewardGrant> rewards = RewardExtension->GetRewards(tracker);
  SendEvent(Events::MessagesActionV4VC, tracker, rewards);
  // The prompt and this action may be destroyed before the end of the video.
  const auto self = std::make_shared<V4VCLiveOpsPromptAction>(*this);
  // The first callback awards nothing and reports failure, which keeps the prompt open for another
  // try. The second awards the rewards before it reports success. It owns the copy of the action,
  // which therefore lives as long as the callback.
  RewardedRewardedVideoAdDisplayer::ViewVideo(
      EntryPoints::MessageV4VC, rewards, [done] { done(false); },
      [self, tracker, done] {
        self->Award(tracker);
        done(true);
      });
}

void RateTheAppLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  AnalyticsEventService::Send(Events::MessagesActionRateApp, MessageOf(tracker));
  // Otherwise the map would ask again.
  Services::Need<PlayerManager>().PlayerData().History.AppRating.PopupShouldTrigger = false;
  QuestionPopups::OpenRateThisAppPopup();
  // Doesn't wait for the player's answer in the rating popup.
  done(true);
}
