#pragma once

#include "guidance/missions/model/Prerequisite.h"

/// Requirement of a mission, and the conditions under which progress counts. Subclasses must be registered in
/// `KQMissionConfiguration`.
class Objective : public CopiedProfile<Objective> {
 public:
  int32_t ProgressRequired = 0;
  /// Progress counts only if all of these conditions are met.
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
  /// If true, the objective is only valid with a ProgressRequired of at least 1.
  virtual bool RequiresProgressCounters() const { return true; }
  /// If true, each step is sent to analytics immediately instead of after the level.
  virtual bool DoesAllowConstantAnalyticsProgressUpdates() const { return false; }

  /// Description of the counted items for the player, such as "strawberries". Empty if there is no text.
  std::string GetDescription() const;
  std::string GetDescriptionKey() const {
    return "mission_" + LocalizedDescriptionKey() + "_" + DescriptionDetail();
  }
  void Describe(Fields& fields) override;

 protected:
  using CopiedProfile::CopiedProfile;
  /// Last part of the description's text key.
  virtual std::string DescriptionDetail() const { return ""; }
  /// Number used in the description.
  virtual int DescriptionNumber() const { return 0; }
};

/// Completed when its conditions are met.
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

/// For debugging.
class DebugObjective : public CopiedByValue<DebugObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "DebugObjective";
  DebugObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "DEBUG_MISSION"; }
  bool RequiresProgressCounters() const override { return false; }
};
