#pragma once

#include "framework/profiles/Dto.h"
#include "meta/player/GoodsRecords.h"

class ChainMissionProgress;
class MissionProgress;
class StoryMission;

/// The player's current delivery, or one of its chains. The subclasses belong to the guidance library, which
/// depends on this one.
class StoryMissionProgress : public ExtendableDto<StoryMissionProgress> {
 public:
  /// Stored as numbers.
  enum class ActivityState { NeverBeenActive, Active, NoLongerActive };

  /// Different for each of the player's attempts. A delivery's id is identical on devices that start the same
  /// attempt independently; the ids of its chains are random.
  std::string GeneratedAttemptId;

  /// Null if there is none.
  virtual const StoryMission* GetStoryMission() const = 0;
  virtual std::string GetStoryMissionId() const = 0;
  /// From 0 to 1.
  virtual float GetStoryMissionTotalProgress() const = 0;
  /// Total progress computed only from the stored counts, without the map or the player. Any thread.
  virtual float GetStoredProgress() const = 0;

  // Position of the current task in its chain, or -1. Without a current task, the next two functions return
  // null.
  virtual int IndexOfActiveMission() const = 0;
  virtual std::shared_ptr<MissionProgress> GetActiveMissionProgress() const = 0;
  virtual ChainMissionProgress* GetActiveStoryProgress() = 0;
  /// The chain whose time limit applies.
  virtual ChainMissionProgress* GetCurrentTimeLimitedStoryProgress() = 0;

  virtual void ActivateFirstMission() = 0;
  /// Null if this was the last task.
  virtual std::shared_ptr<MissionProgress> ActivateNextMissionInStory() = 0;
  /// Ends the current chain of a delivery with several chains and activates the next one. Null if there is
  /// none.
  virtual std::shared_ptr<MissionProgress> ForceEndingOfCurrentStoryAndGetNext() { return nullptr; }
  /// Returns this delivery without any progress.
  virtual std::shared_ptr<StoryMissionProgress> MakeUntouched() const = 0;

  void Describe(Fields& fields) override;

 protected:
  using ExtendableDto::ExtendableDto;
};

/// The player's current delivery, and the history of earlier ones.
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
  /// Payments for completed tasks. Their ids consist of the attempt and a hash of the task.
  PaymentRecords Payments;

  void Merge(const StoryMissionSaveData& local, const StoryMissionSaveData& cache,
             const StoryMissionSaveData& remote) override;
  bool HasSameValues(const StoryMissionSaveData& other) const;
  void Describe(Fields& fields) override;
};
