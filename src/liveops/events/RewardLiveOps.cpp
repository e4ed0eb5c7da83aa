/*
 * Decides which rewards an event still owes, marks them as taken and hands them out. StartPrompt
 * fetches the event's reward extension, DoAction reports the open rewards and calls Award, and
 * Award lets the extension mark the run before the grants go to LiveOpsManager. A one-time reward
 * counts as taken if either the event's record or the manager's payments say so, and without a
 * record it stays open.
 */
#include "liveops/events/RewardLiveOps.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"

namespace {

// A run with the UniqueId "run7" is paid under "run7 reward". GetRewards looks up the id that
// GrantRewards records, so with another suffix, payments recorded earlier would no longer be
// found.
std::string PaymentIdOf(const LiveOpsEventData& event) {
  return event.UniqueId + " reward";
}

// False without an extension or a record, so such events don't count as spent. An extension with
// an empty Rewards list does.
bool HasGrantedAll(const IRewardableMessageExtension* source, const LiveOpsEventTracker& tracker) {
  return source && tracker.Data && source->GetRewards(tracker).empty();
}

}  // namespace

std::vector<RewardGrant> RewardLiveOpsExtension::GetRewards(const LiveOpsEventTracker& tracker) const {
  // Another device may have taken the reward and ended the event.
  const bool isTaken =
      IsOneTimeReward && tracker.Data &&
      (tracker.Data->HasTakenReward || Services::Need<LiveOpsManager>().IsPaid(PaymentIdOf(*tracker.Data)));
  return isTaken ? std::vector<RewardGrant>() : Rewards;
}

std::vector<RewardGrant> RewardLiveOpsExtension::GrantRewards(const LiveOpsEventTracker& tracker) {
  // Read before the flag is set, because GetRewards returns nothing for a one-time reward once
  // HasTakenReward is true.
  const std::vector<RewardGrant> rewards = GetRewards(tracker);
  if (!IsOneTimeReward || !tracker.Data || rewards.empty()) return rewards;
  tracker.Data->HasTakenReward = true;
  return Services::Need<LiveOpsManager>().RecordPayment(PaymentIdOf(*tracker.Data), rewards);
}

void RewardLiveOpsExtension::Describe(Fields& fields) {
  LiveOpsExtension::Describe(fields);
  fields("Rewards", Rewards);
  fields("IsOneTimeReward", IsOneTimeReward);
}

// Asks for the interface, whereas the action's own test below asks for RewardLiveOpsExtension.
bool RewardLiveOpsPrompt::IsSpent(const LiveOpsEventTracker& tracker) const {
  return HasGrantedAll(tracker.Profile->GetExtension<IRewardableMessageExtension>(tracker.Id).get(), tracker);
}

bool RewardLiveOpsPromptAction::IsSpent(const LiveOpsEventTracker& tracker) const {
  return HasGrantedAll(tracker.Profile->GetExtension<RewardLiveOpsExtension>(tracker.Id).get(), tracker);
}

bool RewardLiveOpsPromptAction::StartPrompt(LiveOpsEventTracker& tracker) {
  RewardExtension = tracker.Profile->GetExtension<RewardLiveOpsExtension>(tracker.Id);
  // DoAction and Award use the pointer without a check. The empty extension makes them grant
  // nothing.
  if (!RewardExtension) RewardExtension = std::make_shared<RewardLiveOpsExtension>();
  return true;
}

void RewardLiveOpsPromptAction::DoAction(LiveOpsEventTracker tracker, Completion done) {
  // Must come before Award. Once a one-time reward is marked, GetRewards returns an empty list and
  // the quantities would be missing.
  SendEvent(KQAnalyticsEventOptions::MessagesActionReward, tracker, RewardExtension->GetRewards(tracker));
  Award(tracker);
  done(true);
}

void RewardLiveOpsPromptAction::Award(const LiveOpsEventTracker& tracker) {
  LiveOpsManager& events = Services::Need<LiveOpsManager>();
  // The record may have been replaced since the prompt was opened. Rewards are granted even if the event has
  // ended meanwhile.
  const LiveOpsEventTracker now = events.GetTracker(tracker.Id);
  const std::vector<RewardGrant> rewards = RewardExtension->GrantRewards(now.Data ? now : tracker);
  events.DidClaimRewards(tracker.Id);
  for (const RewardGrant& reward : rewards) {
    events.GiveReward(
        reward, OverrideSource.empty() ? LiveOpsMessageEntryPointOptions::MessageReward : OverrideSource,
        true);
  }
}

void RewardLiveOpsPromptAction::SendEvent(const char* event, const LiveOpsEventTracker& tracker,
                                          const std::vector<RewardGrant>& rewards) {
  AnalyticsParameters parameters = RewardablesManager::GetQuantityParamsForRewards(rewards);
  parameters.Set(KQAnalyticsParameterOptions::MessageId, tracker.Id.Key);
  AnalyticsEventService::Send(event, parameters);
}

void RewardLiveOpsPromptAction::Describe(Fields& fields) {
  LiveOpsPromptAction::Describe(fields);
  fields("OverrideSource", OverrideSource);
}
