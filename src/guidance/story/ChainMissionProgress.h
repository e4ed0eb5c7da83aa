#pragma once

#include "guidance/story/StoryMission.h"
#include "meta/player/StoryMissionSaveData.h"

/// Progress of the player in a chain.
class ChainMissionProgress : public CopiedByValue<ChainMissionProgress, StoryMissionProgress> {
 public:
  static constexpr const char* CLASS_ID = "ChainMissionProgress";

  std::shared_ptr<const ChainMission> Data;
  /// End of the chain's time limit, as Unix time in milliseconds.
  int64_t FinishUnixTime = 0;
  /// Progress of the tasks, in their order.
  std::vector<std::shared_ptr<MissionProgress>> ProgressesList;
  std::vector<bool> MissionNarrativesHasSeenList;
  ActivityState State = ActivityState::NeverBeenActive;
  /// Index of the current task.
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
  /// Returns whether progress should be sent to analytics now.
  bool CheckIfCanAllowPushingAnalyticsUpdates(bool forceFlush);

  void Merge(const StoryMissionProgress& local, const StoryMissionProgress& cache,
             const StoryMissionProgress& remote) override;
  /// Ignores attempt ids and the definitions of the chain and its tasks.
  bool HasSameValues(const ChainMissionProgress& other) const;
  void Describe(Fields& fields) override;

  /// Returns a JSON converter for the subclasses of `StoryMissionProgress`.
  static std::shared_ptr<const BaseProfileConverter> MakeConverter();
};

/// Progress of the player in several chains, of which one is active at a time.
class ChainedMissionSequenceProgress
    : public CopiedByValue<ChainedMissionSequenceProgress, StoryMissionProgress> {
 public:
  static constexpr const char* CLASS_ID = "ChainedMissionSequenceProgress";

  std::shared_ptr<const ChainedMissionSequence> SequenceData;
  std::vector<std::shared_ptr<ChainMissionProgress>> ChainProgressList;
  ActivityState State = ActivityState::NeverBeenActive;
  /// Index of the active chain.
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
  /// Returns null if none is active.
  ChainMissionProgress* ActiveChain() const;
  std::shared_ptr<MissionProgress> EndStoryAndActivateNext(bool didActuallyComplete);
};
