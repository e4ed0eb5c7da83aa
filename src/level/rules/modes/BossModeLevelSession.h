#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

/// A fight against a boss, which attacks the board and loses health when pieces it is weak to are cleared.
/// The level is won when the boss has no health left.
class BossModeLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;
  /// Customer preset that defines when a boss taunts the player.
  static const char* GetDefaultBoss() { return "Boss Customer"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;

 protected:
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;
  Container GetPreGameDeterminationSequence() override;
  std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() override;
  Container EndOfTurnSequence() override;
  Steps MatchEventLoopingResponseSequence() override;
  Steps PostResponseEventOptionsSequence(const std::string& endFullSequence) override;
};
