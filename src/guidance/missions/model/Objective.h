#pragma once

#include "guidance/missions/model/Prerequisite.h"

/// What a mission wants of the player, and when it counts. Each class that data may name has a line in
/// `KQMissionConfiguration`.
class Objective : public CopiedProfile<Objective> {
 public:
  int32_t ProgressRequired = 0;
  /// All must hold for progress to count.
  PrerequisiteList ProgressPrereqs;

  /// For tools.
  virtual std::string ProgressLabel() const { return "Progress Required:"; }
  virtual std::string LocalizedDescriptionKey() const { return ""; }
  virtual int GetProgressRequired() const { return ProgressRequired; }
  virtual int GetProgressForDisplay(int actualProgress) const { return actualProgress; }
  virtual bool IsCompleted(int progress) const { return progress >= ProgressRequired; }
  virtual bool CanUpdate(bool force) const {
    return (force || Prerequisite::AllAreTrue(ProgressPrereqs)) && !IsCompleted(0);
  }
  /// False: judged by the state of the game, whatever was counted.
  virtual bool RequiresProgressCounters() const { return true; }
  /// Each step is told to analytics, not only where the level ends.
  virtual bool DoesAllowConstantAnalyticsProgressUpdates() const { return false; }

  /// What is counted, in the player's words ("red scoops"); empty when there is no text for it.
  std::string GetDescription() const;
  void Describe(Fields& fields) override;

 protected:
  using CopiedProfile::CopiedProfile;
  /// The end of the key of that text: which ones are counted.
  virtual std::string DescriptionDetail() const { return ""; }
  /// A number that stands in the text.
  virtual int DescriptionNumber() const { return 0; }
};

/// Done when conditions hold.
class StateBasedObjective : public CopiedByValue<StateBasedObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "StateBasedObjective";
  PrerequisiteList CompletionPrereqs;

  StateBasedObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override;
  bool IsCompleted(int) const override { return Prerequisite::AllAreTrue(CompletionPrereqs); }
  bool RequiresProgressCounters() const override { return false; }
  void Describe(Fields& fields) override;
};

/// For developers.
class DebugObjective : public CopiedByValue<DebugObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "DebugObjective";
  DebugObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "DEBUG_MISSION"; }
  bool RequiresProgressCounters() const override { return false; }
};
