/*
 * Runs the player's one current delivery from the draw to its end, with its whole state in
 * SaveData. A task for every frame starts or replaces deliveries, and one for every second unlocks
 * the system and checks the active task. A claim passes from AttemptToClaimMission through
 * GivePlayerRewards of the subclass to MarkAsRewarded, and ContinueAfterReward then activates the
 * next task or ends the delivery. DidComplete and DidReward record how far a task has come. An
 * ended attempt must be added to CompletedAttemptIds before the next start, or the same delivery
 * could get the same attempt id again.
 */
#include "guidance/story/StoryMissionService.h"

#include "context/KQTimeUtils.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/Guid.h"
#include "framework/values/ListUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryAnalytics.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/rewards/MysteryBoxModule.h"

namespace {
const Logger logger("StoryMissionService");
using Events = DeliveryAnalytics::Events;
using Parameters = DeliveryAnalytics::Parameters;
}  // namespace

StoryMissionService* StoryMissionService::Instance() {
  return Services::Get<StoryMissionService>();
}

void StoryMissionService::Initialize() {
  _everyFrame = TaskQueue::AddEveryFrameTask([this] { CheckIfCurrentStoryIsDeprecatedAndWillReplace(); });
  _everySecond.emplace(1.0f, [this] {
    // Unlocking comes first, so a delivery that it starts is checked in the same run.
    TryToUnlockSystem();
    CheckStateOfActiveTask();
  });
}

StoryMissionProgress* StoryMissionService::Current() const {
  return SaveData().CurrentProgress.get();
}

std::vector<MissionProgressPtr> StoryMissionService::GetAllActiveMissions() {
  // Hides the task once time is up. A completed task stays listed, because IsStoryOutOfTime
  // returns false for it.
  const auto task = IsSystemAvailable() && !IsStoryOutOfTime() ? GetPlayedTask() : nullptr;
  return task ? std::vector{task} : std::vector<MissionProgressPtr>();
}

MissionProgressPtr StoryMissionService::FindMission(const std::string& uniqueId) {
  // Unlike GetAllActiveMissions, this ignores the time limit, so a task can still be found after
  // its time is up.
  const auto task = IsSystemAvailable() ? GetPlayedTask() : nullptr;
  return task && task->UniqueId() == uniqueId ? task : nullptr;
}

MissionProgressPtr StoryMissionService::GetPlayedTask() const {
  return Current() ? Current()->GetActiveMissionProgress() : nullptr;
}

// Availability

bool StoryMissionService::SystemIsAlreadyUnlocked() const {
  return SaveData().SystemIsAlreadyUnlocked;
}

bool StoryMissionService::CanAttemptToUnlockSystem() const {
  return SystemIsEnabled() && !SystemIsAlreadyUnlocked() && _settings->SystemUnlockRequirementsAreMet();
}

void StoryMissionService::TryToUnlockSystem() {
  if (!CanAttemptToUnlockSystem()) return;
  // Stays set even if no delivery can be started now.
  // CheckIfCurrentStoryIsDeprecatedAndWillReplace tries again in later frames.
  SaveData().SystemIsAlreadyUnlocked = true;
  StartFreshStoryMission();
}

bool StoryMissionService::HasSeenTutorialStoryMission() const {
  return SaveData().HasSeenFirstMissionStory;
}

int StoryMissionService::NumberOfStoryMissionsCompleted() const {
  return SaveData().StoryMissionsSuccessfullyCompleted;
}

// Choice of the delivery

ChainMissionProgress* StoryMissionService::GetActiveChainMission() {
  return SystemIsAlreadyUnlocked() && Current() ? Current()->GetActiveStoryProgress() : nullptr;
}

bool StoryMissionService::StartFreshStoryMission(const std::string& forcedId) {
  // A known id replaces a running delivery without counting it as completed or failed. An unknown
  // id falls through to the draw, which does nothing while a delivery is running.
  if (const auto forced = _stories->GetMissionStoryFromId(forcedId)) {
    // Marks the last attempt as ended. Otherwise the new one would skip its rewarded tasks.
    SaveData().CompletedAttemptIds.push_back(MakeAttemptId(forced->UniqueID));
    Start(*forced);
    return true;
  }
  if (Current()) return false;
  auto story = RandomStoryMission();
  if (!story) {
    // Nothing could be drawn, perhaps because the player has seen all that is on offer. With A and
    // B both recently seen, the first draw finds nothing, the reset forgets them, and the second
    // draw can choose between them again.
    ResetCompletedStoryMissions();
    story = RandomStoryMission();
  }
  if (story) Start(*story);
  return story != nullptr;
}

void StoryMissionService::Start(const StoryMission& story) {
  const auto progress = story.CreateProgress();
  // Must precede the activation, since the analytics events and the payment ids below are built
  // from the attempt id.
  progress->GeneratedAttemptId = MakeAttemptId(story.UniqueID);
  // Stored before the activation, because StartTimer and GetPlayedTask reach the progress through
  // Current().
  SaveData().CurrentProgress = progress;
  ActivateFirstMissionInStory(*progress);
  // Skips tasks that were already rewarded in an earlier attempt at this delivery. A sync may have replaced
  // that attempt with another device's delivery.
  for (auto task = GetPlayedTask(); task && SaveData().Payments.Contains(GetPaymentId(task->UniqueId()));
       task = progress->ActivateNextMissionInStory()) {
    // Marks the skipped task as done without a second payment. If the first two of three tasks
    // were paid, play starts at the third.
    task->DidComplete = task->DidReward = true;
  }
}

// Not random: two devices of a player that start the same delivery while offline must get the same id, so
// that the sync merges their progress. Hence other players have the same ids; see GetAnalyticsAttemptId.
std::string StoryMissionService::MakeAttemptId(const std::string& storyId) const {
  const StoryMissionSaveData& save = SaveData();
  for (int attempt = 0;; ++attempt) {
    // Takes the first number whose id hasn't been used. If the attempt for "A 0 0" has ended, the
    // next one hashes "A 0 1"; after a refresh of the list it begins with "A 1 0".
    std::string id = HashToId(fmt::format("{} {} {}", storyId, save.NumberOfListRefreshes, attempt));
    if (!ListUtils::Contains(save.CompletedAttemptIds, id)) return id;
  }
}

// Combines the attempt id with the player's id, because players can have the same attempt ids.
std::string StoryMissionService::GetAnalyticsAttemptId(const StoryMissionProgress& story) {
  if (story.GeneratedAttemptId.empty()) return "empty";
  const std::string player = Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or("");
  return HashToId(player + " " + story.GeneratedAttemptId);
}

std::shared_ptr<const StoryMission> StoryMissionService::RandomStoryMission() const {
  const std::string& firstId = _allowedStories->FirstStoryMissionUniqueID;
  // Skips a deprecated first delivery, which would be replaced by itself every frame.
  if (!HasSeenTutorialStoryMission() && !_stories->IsMissionStoryDeprecated(firstId)) {
    // The first delivery bypasses CanBeDrawn, so its unlock requirements don't hold it back. It is
    // chosen until EndStoryMission has recorded its end; an unknown id leads to the normal draw.
    if (auto first = _stories->GetMissionStoryFromId(firstId)) return first;
  }
  std::vector<std::string> candidates;
  for (const std::string& id : _allowedStories->ActiveStoryMissionUniqueIDs) {
    if (CanBeDrawn(id)) candidates.push_back(id);
  }
  if (candidates.empty()) return nullptr;
  // The upper limit is exclusive, so the last candidate is only drawn if there is no other.
  const int index = GlobalRandomManager::RandNumber(0, static_cast<int>(candidates.size()) - 1);
  return _stories->GetMissionStoryFromId(candidates[static_cast<size_t>(index)]);
}

bool StoryMissionService::CanBeDrawn(const std::string& id) const {
  const StoryMissionSaveData& save = SaveData();
  // Of these reasons, ResetCompletedStoryMissions lifts only the recently seen one. A delivery
  // offered once therefore stays excluded from the second draw too.
  if (ListUtils::Contains(save.NoRepeatMissionStoryIds, id) ||
      ListUtils::Contains(save.RecentlySeenMissionStoryIds, id) || _stories->IsMissionStoryDeprecated(id)) {
    return false;
  }
  const auto story = _stories->GetMissionStoryFromId(id);
  return story && story->IsValid() && story->CanUnlock();
}

// Does nothing if the list is empty: this runs every frame while no delivery is available, so
// NumberOfListRefreshes would keep growing.
void StoryMissionService::ResetCompletedStoryMissions() {
  StoryMissionSaveData& save = SaveData();
  if (save.RecentlySeenMissionStoryIds.empty()) return;
  save.RecentlySeenMissionStoryIds.clear();
  // Part of the text that MakeAttemptId hashes, so deliveries repeated after the reset get new
  // attempt ids.
  ++save.NumberOfListRefreshes;
}

void StoryMissionService::ActivateFirstMissionInStory(StoryMissionProgress& story) {
  story.ActivateFirstMission();
  // Works on Current() and not on the parameter, so the caller must have stored this story as the
  // current progress.
  StartTimer();
  ++SaveData().StoryMissionsStarted;
  Send(Events::DeliveryStart, story);
  // The first task is reported here, since StartNextMissionInStory reports only the later ones.
  Send(Events::DeliveryTaskStart, story);
}

// Starts a delivery if none is active. Replaces a removed delivery without a message to the player, but not
// before an earned reward has been claimed.
void StoryMissionService::CheckIfCurrentStoryIsDeprecatedAndWillReplace() {
  if (!IsSystemAvailable()) return;
  if (const StoryMissionProgress* story = Current()) {
    // A completed task whose reward hasn't been claimed postpones the replacement. The check is
    // repeated every frame, so the delivery is replaced once the reward has been granted.
    if (!_stories->IsMissionStoryDeprecated(story->GetStoryMissionId()) || IsRewardWaiting()) return;
    // Without EndStoryMission, the removed delivery changes no counters and sends no event. Only
    // its attempt id is recorded.
    SaveData().CompletedAttemptIds.push_back(story->GeneratedAttemptId);
    // Has to be cleared first, because StartFreshStoryMission doesn't draw while a delivery is
    // current.
    SaveData().CurrentProgress = nullptr;
  }
  StartFreshStoryMission();
}

// Time limit

void StoryMissionService::StartTimer() {
  ChainMissionProgress* chain = Current() ? Current()->GetCurrentTimeLimitedStoryProgress() : nullptr;
  if (!chain) return;
  // A chain without its definition gets five days. With a definition of 90 minutes, the limit is
  // 5,400,000 milliseconds from now.
  SetTimerToNowPlusTime(
      *chain, chain->Data ? chain->Data->MinutesAllowedToCompleteChain * TimeUtils::MILLISECONDS_IN_A_MIN
                          : 5 * TimeUtils::MILLISECONDS_IN_A_DAY);
}

void StoryMissionService::SetTimerToNowPlusTime(ChainMissionProgress& chain, int64_t milliseconds) {
  // Counts from now and not from the previous end, so remaining time isn't added. Three hours
  // bought ten minutes after the end are three full hours.
  chain.FinishUnixTime = TimeUtils::GetTimeNowInMilliseconds() + milliseconds;
}

int64_t StoryMissionService::GetCurrentStoryFinishUnixTime() const {
  const ChainMissionProgress* chain = Current() ? Current()->GetCurrentTimeLimitedStoryProgress() : nullptr;
  // 0 means that there is no time limit, not that time is up.
  return chain ? chain->FinishUnixTime : 0;
}

bool StoryMissionService::IsStoryOutOfTime(int64_t lookAhead) const {
  const ChainMissionProgress* chain = Current() ? Current()->GetCurrentTimeLimitedStoryProgress() : nullptr;
  if (!chain) return false;
  // A completed task can't run out of time, so the player can claim its reward however late.
  if (const auto task = GetPlayedTask(); task && task->DidComplete) return false;
  lookAhead = std::max<int64_t>(0, lookAhead);
  // The exact end already counts as over. With 30,000 milliseconds left, a lookAhead of 30,000
  // returns true and one of 29,999 returns false. Negative values count as 0.
  const bool isOver = TimeUtils::GetTimeNowInMilliseconds() + lookAhead >= chain->FinishUnixTime;
  // Logs only when looking ahead, because the plain check runs every second through
  // GetAllActiveMissions.
  if (lookAhead > 0) {
    logger.Info("Checking Is Story Out Of Time in '{0}' from now: {1}",
                KQTimeUtils::GetShortFormat(lookAhead), isOver ? "YES" : "NO");
  }
  return isOver;
}

std::optional<CoinCostAndTimeExtensionData> StoryMissionService::GetExtensionCostAndAmountData() const {
  if (!Current()) return std::nullopt;
  // The index of the task selects the tier: the third task has index 2 and uses tier 2, or tier 0
  // if that is missing. A negative index counts as 0, and without any tier the built-in price
  // applies.
  const StoryTierSettings* tier = _settings->GetTier(std::max(0, Current()->IndexOfActiveMission()));
  return tier ? tier->CostAndTimeData : StoryMissionSystemSettingsProfile::FallBackCoinCostData();
}

std::optional<StoryMissionService::OutOfTimeDisplayData> StoryMissionService::GetOutOfTimeDisplayData() {
  const auto price = GetExtensionCostAndAmountData();
  if (!price) return std::nullopt;
  OutOfTimeDisplayData data;
  data.TimeWouldExtendByMilliseconds = price->AmountOfTimeExtensionMilliseconds;
  data.CoinCost = price->CoinCost;
  data.ContinueChoice = [this, time = data.TimeWouldExtendByMilliseconds] {
    // The choice is made later, so the chain is looked up again; a pointer from the time of the
    // offer might be dangling. If no chain has a time limit by then, nothing happens. CoinCost
    // isn't charged here.
    ChainMissionProgress* chain = Current() ? Current()->GetCurrentTimeLimitedStoryProgress() : nullptr;
    if (!chain) return;
    SetTimerToNowPlusTime(*chain, time);
    ++SaveData().NumberOfTotalTimerExtensions;
    const float seconds =
        chain->Data ? static_cast<float>(chain->Data->MinutesAllowedToCompleteChain) * 60 : 0;
    Send(Events::DeliveryTimerExtended, *Current(),
         {{Parameters::DeliveryOriginalTime, seconds},
          {Parameters::DeliveryExtendedTime, static_cast<float>(time) * 1000}});
  };
  data.EndChoice = [this](const Action& onDone) {
    // If ending the current part returns another task, the delivery goes on with it. Otherwise it
    // ends as not completed.
    if (Current()) StartNextMissionInStory(Current()->ForceEndingOfCurrentStoryAndGetNext(), false);
    SafeInvoke(onDone);
  };
  return data;
}

// Chats

bool StoryMissionService::DoesStoryRequirePlayerNotification() {
  return IsSystemAvailable() && (ShouldShowNarrativeForActiveChainMission() || IsStoryOutOfTime());
}

bool StoryMissionService::ShouldShowNarrativeForActiveChainMission() {
  const auto answer = [](bool willShow, const char* reason) {
    logger.Debug("{}", reason);
    return willShow;
  };
  if (!_settings->ShouldShowNarratives)
    return answer(false, "Did Not Show Narrative - not allowed by Settings");
  const ChainMissionProgress* chain = GetActiveChainMission();
  if (!chain || !chain->Data) {
    return answer(false, "Show Narrative - No Active Chain Mission Progress File");
  }
  // A negative index turns into a huge unsigned number, so the range check below rejects it as
  // well.
  const auto index = static_cast<size_t>(chain->IndexOfActiveMission());
  // The seen flags come from the progress and the tasks from the definition, so the index must fit
  // both lists.
  if (index >= chain->MissionNarrativesHasSeenList.size() || index >= chain->Data->NarrativeMissions.size()) {
    return answer(false, "Show Narrative - Index of Active Mission Out of Range");
  }
  if (!chain->Data->NarrativeMissions[index].NarrativeIntro) {
    return answer(false, "Show Narrative - No Narrative Exists");
  }
  return chain->MissionNarrativesHasSeenList[index]
             ? answer(false, "Show Narrative - Has Already Seen Narrative")
             : answer(true, "Show Narrative - Will Show");
}

// Rewards

void StoryMissionService::CheckStateOfActiveTask() {
  // All tasks of a new attempt may have been rewarded in an earlier one.
  if (IsSystemAvailable() && Current() && !GetPlayedTask()) EndCurrentStoryMissionAndStartFreshStory(true);
  // Moves past a task whose reward has been granted, so that the loop below already checks the
  // next one.
  ContinueAfterReward();
  for (const auto& task : GetAllActiveMissions()) {
    if (task->GetObjective()) Services::Need<MissionLifecycle>().CheckIfMissionIsDone(*task);
  }
}

bool StoryMissionService::IsRewardWaiting() const {
  const auto task = GetPlayedTask();
  return task && task->DidComplete && !task->DidReward;
}

bool StoryMissionService::WillShowClaimReward() {
  // The check that runs every second may lag behind a task that has just been completed, so it is
  // repeated before answering.
  CheckStateOfActiveTask();
  return IsRewardWaiting();
}

std::vector<RewardGrant> StoryMissionService::GetRewardsForMission(const MissionProgress& task) const {
  const auto* own =
      task.MissionData && task.MissionData->OptionalRewards ? &*task.MissionData->OptionalRewards : nullptr;
  // The task's own list comes first, then the defaults of its tier. An empty list with tier 2
  // gives the defaults of tier 2, and a task without OptionalRewards gets those of tier 0. The
  // result may be empty.
  if (own && !own->RewardList.empty()) return own->RewardList;
  const StoryTierSettings* tier = _settings->GetTier(own ? std::max(0, own->Tier) : 0);
  return tier ? tier->DefaultRewards : std::vector<RewardGrant>();
}

void StoryMissionService::AttemptToClaimMission(Action onDone) {
  if (!Current()) {
    StartFreshStoryMission();
    return SafeInvoke(onDone);
  }
  const auto task = GetPlayedTask();
  if (!task) {
    EndCurrentStoryMissionAndStartFreshStory(false);
    return SafeInvoke(onDone);
  }
  if (!task->DidComplete) return SafeInvoke(onDone);
  // Shared by tasks already paid and those paid now. If the reward wasn't granted, DidReward is
  // still false, so ContinueAfterReward leaves the task active and it can be claimed again.
  const Action goOn = [this, onDone = std::move(onDone)] {
    ContinueAfterReward();
    SafeInvoke(onDone);
  };
  if (task->DidReward) return goOn();
  const auto rewards =
      MysteryBoxModule::OfPayment(GetPaymentId(task->UniqueId()), GetRewardsForMission(*task));
  // The task's id and the rewards are captured by value, because the player may claim much later.
  // MarkAsRewarded then compares the id with the task being played and records exactly the rewards
  // that were shown.
  GivePlayerRewards(
      rewards, [=, this, id = task->UniqueId()] { return MarkAsRewarded(id, rewards); }, goOn);
}

// Short, because the player's document keeps the ids of all payments.
std::string StoryMissionService::GetPaymentId(const std::string& missionId) const {
  // Needs a current delivery. The attempt id in front gives the same task a different payment id
  // in another attempt, so it can be paid again there.
  return Current()->GeneratedAttemptId + HashToId(missionId);
}

bool StoryMissionService::MarkAsRewarded(const std::string& missionId,
                                         const std::vector<RewardGrant>& rewards) {
  const auto task = GetPlayedTask();
  // The delivery may have changed while the popup was open. Returning false then prevents a reward
  // for a task that is no longer played.
  if (!task || missionId.empty() || task->UniqueId() != missionId) return false;
  // Sets the flag and tests its old value in one step: the first call gets false and goes on, a
  // second one gets true and grants nothing.
  if (std::exchange(task->DidReward, true)) return false;
  // Start looks for this record, so a later progress with the same attempt id skips the task.
  SaveData().Payments.AddPayment(GetPaymentId(missionId), rewards);
  Send(Events::DeliveryCollectReward, *Current());
  return true;
}

void StoryMissionService::ContinueAfterReward() {
  const auto task = GetPlayedTask();
  // Waits until a granted box has been claimed. CheckStateOfActiveTask calls this every second, so
  // the delivery then goes on by itself.
  if (!task || !task->DidReward || IsRewardPending()) return;
  // Sent before the next task is activated, because the event takes its task number from the
  // active index.
  Send(Events::DeliveryTaskCompleted, *Current());
  StartNextMissionInStory(Current()->ActivateNextMissionInStory(), true);
}

void StoryMissionService::StartNextMissionInStory(const MissionProgressPtr& next, bool didActuallyComplete) {
  // Null means that no task is left, so the whole delivery ends.
  if (next) {
    Send(Events::DeliveryTaskStart, *Current());
  } else {
    EndCurrentStoryMissionAndStartFreshStory(didActuallyComplete);
  }
}

void StoryMissionService::EndCurrentStoryMissionAndStartFreshStory(bool didActuallyComplete) {
  if (!Current()) return;
  // Comes before the reset below, which may destroy the progress that this reference points to.
  EndStoryMission(*Current(), didActuallyComplete);
  SaveData().CurrentProgress = nullptr;
  StartFreshStoryMission();
}

void StoryMissionService::EndStoryMission(StoryMissionProgress& story, bool didActuallyComplete) {
  StoryMissionSaveData& save = SaveData();
  const std::string id = story.GetStoryMissionId();
  if (!id.empty()) {
    // The list decides whether the delivery can return: NoRepeatMissionStoryIds is permanent,
    // while the other is cleared once nothing else can be drawn. The definition is read without a
    // check, so a nonempty id must come with one.
    auto& ended =
        story.GetStoryMission()->OnceOnly ? save.NoRepeatMissionStoryIds : save.RecentlySeenMissionStoryIds;
    ended.push_back(id);
    save.CompletedAttemptIds.push_back(story.GeneratedAttemptId);
    ++(didActuallyComplete ? save.StoryMissionsSuccessfullyCompleted
                           : save.StoryMissionsEndedButNotCompleted);
    // Set for a failed first delivery too, so the player moves on to the normal draw either way.
    if (id == _allowedStories->FirstStoryMissionUniqueID) save.HasSeenFirstMissionStory = true;
  }
  Send(didActuallyComplete ? Events::DeliverySuccess : Events::DeliveryFail, story);
}

// Analytics

void StoryMissionService::AttemptToSendAnalyticsProgressUpdates() {
  ChainMissionProgress* chain = GetActiveChainMission();
  if (chain && chain->CheckIfCanAllowPushingAnalyticsUpdates(false))
    Send(Events::DeliveryProgressUpdate, *chain);
}

AnalyticsParameters StoryMissionService::MakeAnalyticsParametersForStoryMission(
    const StoryMissionProgress& story) const {
  const StoryMission* definition = story.GetStoryMission();
  // Without a definition the event is still sent, but only with the extra parameters of the
  // caller.
  if (!definition) return {};
  return {{Parameters::DeliveryID, definition->UniqueID},
          {Parameters::DeliveryName, definition->DesignNotes},
          {Parameters::DeliveryAttemptId, GetAnalyticsAttemptId(story)},
          {Parameters::DeliveryTaskNumber, story.IndexOfActiveMission() + 1},
          {BaseAnalytics::Parameters::PercentComplete, story.GetStoryMissionTotalProgress()}};
}

void StoryMissionService::Send(const char* event, const StoryMissionProgress& story,
                               const AnalyticsParameters& extra) const {
  AnalyticsParameters parameters = MakeAnalyticsParametersForStoryMission(story);
  // Set after the common parameters, so a value in extra is the one that counts if both use the
  // same key.
  for (const auto& [key, value] : extra) parameters.Set(key, value);
  // The parameters are computed now and copied into the task, since the delivery may have moved on
  // or ended when it runs. Only the pointer to the event's name is kept, so it must be a constant
  // that outlives the call.
  TaskQueue::AddTask([event, parameters]() mutable { AnalyticsEventService::Send(event, parameters); });
}

void StoryMissionService::Debug_SetTimerToExpireInOneMinute() {
  ChainMissionProgress* chain = Current() ? Current()->GetCurrentTimeLimitedStoryProgress() : nullptr;
  // Replaces the remaining time, so this can also lengthen a limit that has less than a minute
  // left or is already over.
  if (chain) SetTimerToNowPlusTime(*chain, TimeUtils::MILLISECONDS_IN_A_MIN);
}
