#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

class ElementSet;

/// A level with a single customer, who stays to the end and wants all elements of a kind on the board, or a
/// given number.
class CollectionLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;
  static const char* GetDefaultCustomerName() { return "Brindle Customer"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;
  /// Counts at most one accepted element per cell, and every layer of it.
  static int CalculateAmountOfCollectionPieces(const ICellRelationships& board, const ElementSet& order);

 protected:
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;
  std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() override;
  Container EndOfTurnSequence() override;
  Steps MatchEventLoopingResponseSequence() override;
};
