#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/content/Content.h"
#include "framework/threading/MaintenanceTimer.h"
#include "guidance/missions/IMissionService.h"
#include "guidance/story/ChainMissionProgress.h"
#include "guidance/story/StoryMissionProfiles.h"

/// Manages deliveries: the player's current one, its remaining time and its rewards. Once deliveries are
/// unlocked, starts a new one whenever there is none. Main thread only.
class StoryMissionService : public IMissionService {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ProviderKey = "Story";

  /// Options for a delivery whose time is over.
  struct OutOfTimeDisplayData {
    /// Extends the time. The caller must have charged the price.
    Action ContinueChoice;
    /// Gives up the current chain of the delivery.
    std::function<void(Action onDone)> EndChoice;
    int64_t TimeWouldExtendByMilliseconds = 0;
    int CoinCost = 0;
  };

  /// Returns null if it doesn't exist.
  static StoryMissionService* Instance();

  void Initialize() override;
  /// Returns the current task, or nothing if the delivery is out of time.
  std::vector<MissionProgressPtr> GetAllActiveMissions() override;
  MissionProgressPtr FindMission(const std::string& uniqueId) override;
  std::string GetProviderCategoryKey() const override { return ProviderKey; }

  bool SystemIsEnabled() const { return _settings->SystemEnabled; }
  bool SystemIsAlreadyUnlocked() const;
  bool CanAttemptToUnlockSystem() const;
  bool IsSystemAvailable() const { return SystemIsEnabled() && SystemIsAlreadyUnlocked(); }
  void TryToUnlockSystem();
  bool HasSeenTutorialStoryMission() const;
  int NumberOfStoryMissionsCompleted() const;

  /// Returns null if there is no active delivery. Don't store the pointer, since syncs replace the player's
  /// document.
  ChainMissionProgress* GetActiveChainMission();
  int64_t GetCurrentStoryFinishUnixTime() const;
  /// Always false while the current task is completed, so that its reward can be claimed.
  bool IsStoryOutOfTime(int64_t lookAheadMilliseconds = 0) const;
  bool IsCurrentStoryWithinEndingTime(int seconds) const { return IsStoryOutOfTime(int64_t{seconds} * 1000); }
  /// Returns nothing without a current delivery. Doesn't check whether its time is over.
  std::optional<OutOfTimeDisplayData> GetOutOfTimeDisplayData();
  bool DoesStoryRequirePlayerNotification();
  /// Returns whether the current task has a chat that must still be shown.
  bool ShouldShowNarrativeForActiveChainMission();

  /// Returns whether the current task is completed, but its reward hasn't been claimed.
  bool IsRewardWaiting() const;
  /// Like IsRewardWaiting, but updates the state of the task first.
  bool WillShowClaimReward();
  void ClaimDeliveryTaskRewards(Action onDone) { AttemptToClaimMission(std::move(onDone)); }
  std::vector<RewardGrant> GetRewardsForMission(const MissionProgress& task) const;

  /// Returns whether a delivery was started. With forcedId, starts that delivery even if it isn't offered,
  /// and replaces the current one. Only for debugging, since its tasks are then rewarded again.
  bool StartFreshStoryMission(const std::string& forcedId = "");
  void ActivateFirstMissionInStory(StoryMissionProgress& story);
  virtual void EndStoryMission(StoryMissionProgress& story, bool didActuallyComplete);

  void AfterLevel() override { AttemptToSendAnalyticsProgressUpdates(); }
  virtual void AttemptToSendAnalyticsProgressUpdates();
  virtual AnalyticsParameters MakeAnalyticsParametersForStoryMission(const StoryMissionProgress& story) const;

  // For debugging.
  void Debug_ResetTimer() { StartTimer(); }
  void Debug_SetTimerToExpireInOneMinute();

 protected:
  /// Part of the player's document, which is replaced by syncs. Don't keep the reference.
  virtual StoryMissionSaveData& SaveData() const = 0;
  /// Implementations must call mayGrant immediately before they grant the rewards, so that both are part of
  /// the same save. If it returns false, they must not grant any.
  virtual void GivePlayerRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant,
                                 Action onDone) = 0;
  /// Returns whether the player has an unclaimed mystery box from a delivery. The next task only starts when
  /// the box has been claimed.
  virtual bool IsRewardPending() const { return false; }
  const StoryMissionDataProfile& Stories() const { return *_stories; }
  const StoryMissionListProfile& AllowedStories() const { return *_allowedStories; }
  /// Restarts the time limit of the current chain.
  void StartTimer();

 private:
  StoryMissionProgress* Current() const;
  /// Returns null if there is none.
  MissionProgressPtr GetPlayedTask() const;
  std::shared_ptr<const StoryMission> RandomStoryMission() const;
  bool CanBeDrawn(const std::string& id) const;
  void ResetCompletedStoryMissions();
  void Start(const StoryMission& story);
  std::string MakeAttemptId(const std::string& storyId) const;
  static std::string GetAnalyticsAttemptId(const StoryMissionProgress& story);
  static void SetTimerToNowPlusTime(ChainMissionProgress& chain, int64_t milliseconds);
  std::optional<CoinCostAndTimeExtensionData> GetExtensionCostAndAmountData() const;

  /// Starts the next task if the current one's reward has been granted. Also checks whether the current task
  /// is complete, since its objective may depend on the state of the game or on progress from another device.
  void CheckStateOfActiveTask();
  void AttemptToClaimMission(Action onDone);
  /// Returns the id of a task's entry in `StoryMissionSaveData::Payments`. The task must belong to the
  /// current delivery.
  std::string GetPaymentId(const std::string& missionId) const;
  /// Does nothing if the player isn't at this task any more. Returns whether its rewards must be granted.
  bool MarkAsRewarded(const std::string& missionId, const std::vector<RewardGrant>& rewards);
  /// Starts the next task once the current one's reward has been granted. If it started earlier, the reward
  /// could count as progress in the next task.
  void ContinueAfterReward();
  void StartNextMissionInStory(const MissionProgressPtr& next, bool didActuallyComplete);
  void EndCurrentStoryMissionAndStartFreshStory(bool didActuallyComplete);
  void CheckIfCurrentStoryIsDeprecatedAndWillReplace();
  void Send(const char* event, const StoryMissionProgress& story,
            const AnalyticsParameters& extra = {}) const;

  Content<StoryMissionDataProfile> _stories;
  Content<StoryMissionSystemSettingsProfile> _settings;
  Content<StoryMissionListProfile> _allowedStories;
  Subscription _everyFrame;
  std::optional<MaintenanceTimer> _everySecond;
};
