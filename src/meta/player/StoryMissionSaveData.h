#pragma once

#include "framework/profiles/Dto.h"

/// The delivery that the player works on. Its kinds come with the deliveries; each registers its class id.
class StoryMissionProgress : public ExtendableDto<StoryMissionProgress> {
 public:
  /// Different for each attempt.
  std::string GeneratedAttemptId;

  /// The delivery that it belongs to.
  virtual std::string GetStoryMissionId() const = 0;
  /// From 0 to 1.
  virtual float GetStoryMissionTotalProgress() const = 0;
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
  }
};
