#pragma once

#include "framework/profiles/Dto.h"
#include "meta/player/PaidRewards.h"

class ChainMissionProgress;
class MissionProgress;
class StoryMission;

/// The delivery that the player works on. Its kinds stand with the deliveries, above the document.
class StoryMissionProgress : public ExtendableDto<StoryMissionProgress> {
 public:
  /// Stored as numbers.
  enum class ActivityState { NeverBeenActive, Active, NoLongerActive };

  /// Different for each attempt, and the same on devices that begin it without knowing of each other.
  std::string GeneratedAttemptId;

  /// Null when there is none.
  virtual const StoryMission* GetStoryMission() const = 0;
  virtual std::string GetStoryMissionId() const = 0;
  /// From 0 to 1.
  virtual float GetStoryMissionTotalProgress() const = 0;
  /// The same from the stored counts alone, without asking the map or the player. Any thread.
  virtual float GetStoredProgress() const = 0;

  // What is played now. Without it: -1, and null.
  /// The task's place in its chain.
  virtual int IndexOfActiveMission() const = 0;
  virtual std::shared_ptr<MissionProgress> GetActiveMissionProgress() const = 0;
  virtual ChainMissionProgress* GetActiveStoryProgress() = 0;
  /// The chain whose time counts.
  virtual ChainMissionProgress* GetCurrentTimeLimitedStoryProgress() = 0;

  virtual void ActivateFirstMission() = 0;
  /// Null when that was the last one.
  virtual std::shared_ptr<MissionProgress> ActivateNextMissionInStory() = 0;
  /// Gives up what runs. Null when the delivery has nothing after it.
  virtual std::shared_ptr<MissionProgress> ForceEndingOfCurrentStoryAndGetNext() { return nullptr; }
  /// The same delivery with nothing done yet.
  virtual std::shared_ptr<StoryMissionProgress> MakeUntouched() const = 0;

  void Describe(Fields& fields) override {
    ExtendableDto::Describe(fields);
    fields("GeneratedAttemptId", GeneratedAttemptId);
  }

 protected:
  using ExtendableDto::ExtendableDto;
};

/// What the player did with the deliveries so far.
class StoryMissionSaveData : public PlayerRecord<StoryMissionSaveData> {
 public:
  std::shared_ptr<StoryMissionProgress> CurrentProgress;
  bool SystemIsAlreadyUnlocked = false;
  int32_t StoryMissionsStarted = 0;
  int32_t StoryMissionsSuccessfullyCompleted = 0;
  int32_t StoryMissionsEndedButNotCompleted = 0;
  int32_t NumberOfTotalTimerExtensions = 0;
  bool HasSeenFirstMissionStory = false;
  std::vector<std::string> RecentlySeenMissionStoryIds;
  std::vector<std::string> NoRepeatMissionStoryIds;
  std::vector<std::string> CompletedAttemptIds;
  int32_t NumberOfListRefreshes = 0;
  /// For tasks, by the attempt and the task.
  PaidRewards::List Payments;

  void Merge(const StoryMissionSaveData& local, const StoryMissionSaveData& cache,
             const StoryMissionSaveData& remote) override;
  bool HasSameValues(const StoryMissionSaveData& other) const;
  void Describe(Fields& fields) override {
    fields("CurrentProgress", CurrentProgress);
    fields("SystemIsAlreadyUnlocked", SystemIsAlreadyUnlocked);
    fields("StoryMissionsStarted", StoryMissionsStarted);
    fields("StoryMissionsSuccessfullyCompleted", StoryMissionsSuccessfullyCompleted);
    fields("StoryMissionsEndedButNotCompleted", StoryMissionsEndedButNotCompleted);
    fields("NumberOfTotalTimerExtensions", NumberOfTotalTimerExtensions);
    fields("HasSeenFirstMissionStory", HasSeenFirstMissionStory);
    fields("RecentlySeenMissionStoryIds", RecentlySeenMissionStoryIds);
    fields("NoRepeatMissionStoryIds", NoRepeatMissionStoryIds);
    fields("CompletedAttemptIds", CompletedAttemptIds);
    fields("NumberOfListRefreshes", NumberOfListRefreshes);
    fields("Payments", Payments);
  }
};
