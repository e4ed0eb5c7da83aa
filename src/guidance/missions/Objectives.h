#pragma once

#include "guidance/missions/LevelObjective.h"
#include "meta/social/SocialEvent.h"

// Objectives with progress in levels.

/// Clear pieces that belong to any of the sets.
class BreakElementsObjective : public CopiedByValue<BreakElementsObjective, LevelObjective> {
 public:
  static constexpr const char* CLASS_ID = "BreakElementsObjective";
  /// Keys of element sets.
  std::vector<std::string> ElementSets;

  BreakElementsObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "BREAK_ELEMENTS"; }
  void Describe(Fields& fields) override;

 protected:
  MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                bool requiresWin) const override;
  std::string DescriptionDetail() const override;
};

class FormPowerupsObjective : public CopiedByValue<FormPowerupsObjective, LevelObjective> {
 public:
  static constexpr const char* CLASS_ID = "FormPowerupsObjective";
  std::string ElementSetId;

  FormPowerupsObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "FORM_POWERUPS"; }
  void Describe(Fields& fields) override;

 protected:
  MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                bool requiresWin) const override;
  std::string DescriptionDetail() const override;
};

/// Swap a powerup from one set with one from the other, in any order.
class FormCombosObjective : public CopiedByValue<FormCombosObjective, LevelObjective> {
 public:
  static constexpr const char* CLASS_ID = "FormCombosObjective";
  std::string ElementSetId, ElementSetId2;

  FormCombosObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "FORM_COMBOS"; }
  void Describe(Fields& fields) override;

 protected:
  MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                bool requiresWin) const override;
  std::string DescriptionDetail() const override;
};

class ServeCustomersObjective : public CopiedByValue<ServeCustomersObjective, LevelObjective> {
 public:
  static constexpr const char* CLASS_ID = "ServeCustomersObjective";
  /// An empty name means all customers.
  std::vector<std::string> Customers;

  ServeCustomersObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "SERVE_CUSTOMERS"; }
  void Describe(Fields& fields) override;

 protected:
  MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                bool requiresWin) const override;
  std::string DescriptionDetail() const override;
};

/// Win levels with at least ReqMovesLeft moves left.
class FinishLevelWithMovesObjective : public CopiedByValue<FinishLevelWithMovesObjective, LevelObjective> {
 public:
  static constexpr const char* CLASS_ID = "FinishLevelWithMovesObjective";
  int32_t ReqMovesLeft = 0;

  FinishLevelWithMovesObjective() : CopiedByValue(CLASS_ID) { RequireLevelWin = true; }
  std::string LocalizedDescriptionKey() const override { return "FINISH_LEVEL_WITH_MOVES"; }
  void Describe(Fields& fields) override;

 protected:
  MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                bool requiresWin) const override;
  std::string DescriptionDetail() const override { return ReqMovesLeft < 1 ? "0" : "X"; }
  int DescriptionNumber() const override { return ReqMovesLeft; }
};

// Objectives that depend on the map.

/// Earn a percentage of a world's stars.
class CompleteWorldObjective : public CopiedByValue<CompleteWorldObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "CompleteWorldObjective";
  /// Number of the world, starting at 1.
  int32_t WorldId = 0;

  CompleteWorldObjective() : CopiedByValue(CLASS_ID) {}
  std::string ProgressLabel() const override { return "Required Stars #"; }
  std::string LocalizedDescriptionKey() const override { return "COMPLETE_WORLD"; }
  int GetProgressRequired() const override { return Refresh().Required; }
  int GetProgressForDisplay(int) const override { return Refresh().Earned; }
  bool IsCompleted(int) const override;
  bool RequiresProgressCounters() const override { return false; }
  void Describe(Fields& fields) override;

 protected:
  struct Stars {
    int Earned = 0, Required = 0;
  };
  using CopiedByValue::CopiedByValue;
  /// Returns the earned and required stars, or zeros if the world or the player's progress isn't available.
  Stars Refresh() const;
  virtual int GetStarsRequired(int possible) const {
    return possible * (ProgressRequired == 0 ? 100 : ProgressRequired) / 100;
  }
};

/// Earn a number of a world's stars, or all of them if it has fewer.
class StarsInWorldObjective : public CopiedByValue<StarsInWorldObjective, CompleteWorldObjective> {
 public:
  static constexpr const char* CLASS_ID = "StarsInWorldObjective";
  StarsInWorldObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "STARS_IN_WORLD"; }

 protected:
  int GetStarsRequired(int possible) const override {
    return ProgressRequired < 1 ? possible : std::min(ProgressRequired, possible);
  }
};

// Other objectives.

/// An objective that progresses when the player sends requests or gifts to friends.
class ISocialUpdateable {
 public:
  virtual ~ISocialUpdateable() = default;
  virtual int ProgressForSocialEvent(const SocialEvent& event) const = 0;
};

class AskOrSendLivesObjective : public CopiedByValue<AskOrSendLivesObjective, Objective>,
                                public ISocialUpdateable {
 public:
  static constexpr const char* CLASS_ID = "AskOrSendLivesObjective";
  /// Name of a `SocialEventType`. Other values count all types.
  std::string AskOrSendType;

  AskOrSendLivesObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "OBJECTIVE_ASK_SEND_LIVES"; }
  bool DoesAllowConstantAnalyticsProgressUpdates() const override { return true; }
  int ProgressForSocialEvent(const SocialEvent& event) const override;
  void Describe(Fields& fields) override;
};

class ConnectToFBObjective : public CopiedByValue<ConnectToFBObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "ConnectToFBObjective";
  ConnectToFBObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "OBJECTIVE_CONNECT_FB"; }
  int GetProgressRequired() const override { return 1; }
  bool IsCompleted(int) const override;
  bool RequiresProgressCounters() const override { return false; }
  bool DoesAllowConstantAnalyticsProgressUpdates() const override { return true; }
};

/// Collect any of `Rewards`, unless it comes from one of `DisallowedSources`.
class CollectAnyRewardObjective : public CopiedByValue<CollectAnyRewardObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "CollectAnyRewardObjective";
  /// Reward ids.
  std::vector<std::string> Rewards;
  /// Sources of rewards, for example values of `CollectionSourceOptions`.
  std::vector<std::string> DisallowedSources;

  CollectAnyRewardObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "OBJECTIVE_COLLECT_REWARD"; }
  bool DoesAllowConstantAnalyticsProgressUpdates() const override { return true; }
  bool DoesAllowReward(const std::string& rewardId, const std::string& source) const;
  void Describe(Fields& fields) override;
};
