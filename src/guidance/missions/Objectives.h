#pragma once

#include "guidance/missions/LevelObjective.h"
#include "meta/social/SocialEvent.h"

// Earned in levels.

/// Clears pieces of one of the sets.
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

/// Swaps a powerup of one set with one of the other, whichever way round.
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
  /// An empty name stands for all of them.
  std::vector<std::string> Customers;

  ServeCustomersObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "SERVE_CUSTOMERS"; }
  void Describe(Fields& fields) override;

 protected:
  MissionTrackerPtr CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                bool requiresWin) const override;
  std::string DescriptionDetail() const override;
};

/// Wins levels with moves to spare when the goals were met.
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

// Judged by the map.

/// Earns a percentage of a world's stars.
class CompleteWorldObjective : public CopiedByValue<CompleteWorldObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "CompleteWorldObjective";
  /// Counted from 1.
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
  /// As the map stands now; nothing for a world that isn't there.
  Stars Refresh() const;
  virtual int GetStarsRequired(int possible) const {
    return possible * (ProgressRequired == 0 ? 100 : ProgressRequired) / 100;
  }
};

/// Earns a number of a world's stars; all of them when it has no more.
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

// Earned elsewhere.

/// Counts when the player turns to friends.
class ISocialUpdateable {
 public:
  virtual ~ISocialUpdateable() = default;
  virtual int ProgressForSocialEvent(const SocialEvent& event) const = 0;
};

class AskOrSendLivesObjective : public CopiedByValue<AskOrSendLivesObjective, Objective>,
                                public ISocialUpdateable {
 public:
  static constexpr const char* CLASS_ID = "AskOrSendLivesObjective";
  /// The name of a `SocialEventType`; anything else counts all of them.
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

/// Gets rewards, from wherever but some sources.
class CollectAnyRewardObjective : public CopiedByValue<CollectAnyRewardObjective, Objective> {
 public:
  static constexpr const char* CLASS_ID = "CollectAnyRewardObjective";
  /// Their ids.
  std::vector<std::string> Rewards;
  /// Values of `CollectionSourceOptions`.
  std::vector<std::string> DisallowedSources;

  CollectAnyRewardObjective() : CopiedByValue(CLASS_ID) {}
  std::string LocalizedDescriptionKey() const override { return "OBJECTIVE_COLLECT_REWARD"; }
  bool DoesAllowConstantAnalyticsProgressUpdates() const override { return true; }
  bool DoesAllowReward(const std::string& rewardId, const std::string& source) const;
  void Describe(Fields& fields) override;
};
