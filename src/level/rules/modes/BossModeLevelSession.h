#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

/// One boss stands above the board. Cleared pieces that it is weak to hurt it; once in each turn it does
/// something about that. The level is won when it has no health left.
class BossModeLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;
  /// The customer preset that says how patient a boss is.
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
