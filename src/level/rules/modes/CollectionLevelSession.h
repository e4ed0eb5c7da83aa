#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

class ElementSet;

/// One collector stands above the board for the whole level and wants everything of a kind that the board
/// holds.
class CollectionLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;
  static const char* GetDefaultCustomerName() { return "Brindle Customer"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;
  /// One element a cell, with each of its layers.
  static int CalculateAmountOfCollectionPieces(const ICellRelationships& board, const ElementSet& order);

 protected:
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;
  std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() override;
  Container EndOfTurnSequence() override;
  Steps MatchEventLoopingResponseSequence() override;
};
