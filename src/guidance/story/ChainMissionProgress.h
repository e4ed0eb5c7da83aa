#pragma once

#include "guidance/story/StoryMission.h"
#include "meta/player/StoryMissionSaveData.h"

/// How far the player is with one chain.
class ChainMissionProgress : public CopiedByValue<ChainMissionProgress, StoryMissionProgress> {
 public:
  static constexpr const char* CLASS_ID = "ChainMissionProgress";

  std::shared_ptr<const ChainMission> Data;
  /// When its time is over.
  int64_t FinishUnixTime = 0;
  /// One for each task, as the lists after it.
  std::vector<std::shared_ptr<MissionProgress>> ProgressesList;
  std::vector<bool> MissionNarrativesHasSeenList;
  ActivityState State = ActivityState::NeverBeenActive;
  /// The task that is played.
  int32_t ActiveIndex = -1;

  ChainMissionProgress() : CopiedByValue(CLASS_ID) {}
  static std::shared_ptr<ChainMissionProgress> MakeProgress(const ChainMission& chain);

  const StoryMission* GetStoryMission() const override { return Data.get(); }
  std::string GetStoryMissionId() const override { return Data ? Data->UniqueID : ""; }
  float GetStoryMissionTotalProgress() const override;
  float GetStoredProgress() const override;
  int IndexOfActiveMission() const override { return State == ActivityState::Active ? ActiveIndex : -1; }
  std::shared_ptr<MissionProgress> GetActiveMissionProgress() const override;
  ChainMissionProgress* GetActiveStoryProgress() override {
    return State == ActivityState::Active ? this : nullptr;
  }
  ChainMissionProgress* GetCurrentTimeLimitedStoryProgress() override { return this; }
  void ActivateFirstMission() override;
  std::shared_ptr<MissionProgress> ActivateNextMissionInStory() override;
  std::shared_ptr<StoryMissionProgress> MakeUntouched() const override;
  void ForceEnd();
  /// Whether analytics is to be told of progress now.
  bool CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush);

  void Merge(const StoryMissionProgress& local, const StoryMissionProgress& cache,
             const StoryMissionProgress& remote) override;
  /// Definitions and attempts don't count.
  bool HasSameValues(const ChainMissionProgress& other) const;
  void Describe(Fields& fields) override;

  /// Chooses the class when the document is read.
  static std::shared_ptr<const BaseProfileConverter> MakeConverter();
};

/// How far the player is with several chains, of which one runs at a time.
class ChainedMissionSequenceProgress
    : public CopiedByValue<ChainedMissionSequenceProgress, StoryMissionProgress> {
 public:
  static constexpr const char* CLASS_ID = "ChainedMissionSequenceProgress";

  std::shared_ptr<const ChainedMissionSequence> SequenceData;
  std::vector<std::shared_ptr<ChainMissionProgress>> ChainProgressList;
  ActivityState State = ActivityState::NeverBeenActive;
  /// The chain that runs.
  int32_t ActiveIndex = -1;

  ChainedMissionSequenceProgress() : CopiedByValue(CLASS_ID) {}
  static std::shared_ptr<ChainedMissionSequenceProgress> MakeProgress(const ChainedMissionSequence& sequence);

  const StoryMission* GetStoryMission() const override { return SequenceData.get(); }
  std::string GetStoryMissionId() const override { return SequenceData ? SequenceData->UniqueID : ""; }
  float GetStoryMissionTotalProgress() const override;
  float GetStoredProgress() const override;
  int IndexOfActiveMission() const override;
  std::shared_ptr<MissionProgress> GetActiveMissionProgress() const override;
  ChainMissionProgress* GetActiveStoryProgress() override { return ActiveChain(); }
  ChainMissionProgress* GetCurrentTimeLimitedStoryProgress() override { return ActiveChain(); }
  void ActivateFirstMission() override;
  std::shared_ptr<MissionProgress> ActivateNextMissionInStory() override;
  std::shared_ptr<MissionProgress> ForceEndingOfCurrentStoryAndGetNext() override;
  std::shared_ptr<StoryMissionProgress> MakeUntouched() const override;

  void Merge(const StoryMissionProgress& local, const StoryMissionProgress& cache,
             const StoryMissionProgress& remote) override;
  bool HasSameValues(const ChainedMissionSequenceProgress& other) const;
  void Describe(Fields& fields) override;

 private:
  /// Null when none runs.
  ChainMissionProgress* ActiveChain() const;
  std::shared_ptr<MissionProgress> EndStoryAndActivateNext(bool didActuallyComplete);
};
