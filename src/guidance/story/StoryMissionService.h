#pragma once

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/content/Content.h"
#include "framework/threading/MaintenanceTimer.h"
#include "guidance/missions/IMissionService.h"
#include "guidance/story/ChainMissionProgress.h"
#include "guidance/story/StoryMissionProfiles.h"

/// Runs the deliveries: which one the player has, how much time is left, what its tasks bring. There is
/// always one while any can be offered. Main thread only.
class StoryMissionService : public IMissionService {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ProviderKey = "Story";

  /// What can be done about a delivery whose time is over.
  struct OutOfTimeDisplayData {
    /// Gives more time; whoever calls it has taken the price.
    Action ContinueChoice;
    /// Gives the delivery up.
    std::function<void(Action onDone)> EndChoice;
    int64_t TimeWouldExtendByMilliseconds = 0;
    int CoinCost = 0;
  };

  /// Null while there is none.
  static StoryMissionService* Instance();

  void Initialize() override;
  /// The task that is played, while there is time. No other can move on.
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

  /// Null when no delivery can be had. Good until the end of the call.
  ChainMissionProgress* GetActiveChainMission();
  int64_t GetCurrentStoryFinishUnixTime() const;
  /// Never while a task is done and only its reward is missing.
  bool IsStoryOutOfTime(int64_t lookAheadMilliseconds = 0) const;
  bool IsCurrentStoryWithinEndingTime(int seconds) const { return IsStoryOutOfTime(int64_t{seconds} * 1000); }
  /// Null when there is nothing to decide.
  std::optional<OutOfTimeDisplayData> GetOutOfTimeDisplayData();
  bool DoesStoryRequirePlayerNotification();
  /// Somebody has something to say before the task.
  bool ShouldShowNarrativeForActiveChainMission();

  /// A task is done whose reward the player hasn't got.
  bool IsRewardWaiting() const;
  /// The same, after a look at the task.
  bool WillShowClaimReward();
  void ClaimDeliveryTaskRewards(Action onDone) { AttemptToClaimMission(std::move(onDone)); }
  std::vector<RewardGrant> GetRewardsForMission(const MissionProgress& task) const;

  /// A forced delivery replaces the current one, whatever is said of it.
  bool StartFreshStoryMission(const std::string& forcedId = "");
  void ActivateFirstMissionInStory(StoryMissionProgress& story);
  virtual void EndStoryMission(StoryMissionProgress& story, bool didActuallyComplete);

  void AfterLevel() override { AttemptToSendAnalyticsProgressUpdates(); }
  virtual void AttemptToSendAnalyticsProgressUpdates();
  virtual AnalyticsParameters MakeAnalyticsParametersForStoryMission(const StoryMissionProgress& story) const;

  // For developers.
  void Debug_ResetTimer() { StartTimer(); }
  void Debug_SetTimerToExpireInOneMinute();

 protected:
  /// In the player's document, which is exchanged now and then: asked for each time.
  virtual StoryMissionSaveData& SaveData() const = 0;
  /// The question is asked in the moment in which the rewards are granted, so that one save holds both. No:
  /// the player has got them already.
  virtual void GivePlayerRewards(const std::vector<RewardGrant>& rewards, std::function<bool()> mayGrant,
                                 Action onDone) = 0;
  /// The id in `StoryMissionSaveData::Payments` of a task of the current delivery.
  std::string GetPaymentId(const std::string& missionId) const;
  /// A box that the player hasn't opened.
  virtual bool IsRewardOnItsWay() const { return false; }
  const StoryMissionDataProfile& Stories() const { return *_stories; }
  const StoryMissionListProfile& AllowedStories() const { return *_allowedStories; }
  /// From now on the whole time of the running chain.
  void StartTimer();

 private:
  StoryMissionProgress* Current() const;
  /// Null when there is none.
  MissionProgressPtr GetPlayedTask() const;
  std::shared_ptr<const StoryMission> RandomStoryMission() const;
  bool CanBeDrawn(const std::string& id) const;
  void ResetCompletedStoryMissions();
  void Start(const StoryMission& story);
  std::string MakeAttemptId(const std::string& storyId) const;
  static std::string GetAnalyticsAttemptId(const StoryMissionProgress& story);
  static void SetTimerToNowPlusTime(ChainMissionProgress& chain, int64_t milliseconds);
  std::optional<CoinCostAndTimeExtensionData> GetExtensionCostAndAmountData() const;

  /// Tasks that are judged by the state of the game complete when somebody looks, and so do those for which
  /// two devices have counted.
  void CheckStateOfActiveTask();
  void AttemptToClaimMission(Action onDone);
  /// Only if the player is still at the task. Whether its rewards are due.
  bool MarkAsRewarded(const std::string& missionId, const std::vector<RewardGrant>& rewards);
  /// Only when the task's reward has come, so that it doesn't count for the next task.
  void GoOnAfterReward();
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
