#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

class ElementSet;
class OrderModule;

/// An empty counter that knows everybody's orders. None without this game's level data.
std::shared_ptr<OrderModule> MakeOrderModule(const std::shared_ptr<const RequiredLevelDataProfile>& data,
                                             int places);

/// Up to three customers stand above the board and want certain pieces. The level is won when nobody waits
/// for anything any more. Modes with other customers derive it.
class FulfillOrdersLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;
  /// Shows the counter and its customers.
  virtual void SetupStage();
  /// The pieces on the board that the order accepts, on every layer.
  virtual int CalculateAmountOfPieces(const ICellRelationships& board, const ElementSet& order) const;

 protected:
  /// For modes with a customer of their own: that one comes first, the level's customers after it.
  void SetupStageWithFirstCustomer(const std::string& name, int amount);
  int CountWhatCustomerWants(const std::string& name);
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;
  Steps StartingGameFlowSequence() override;
  Sequence GetBeginningOfTurnSequence() override;
  Sequence PlayerInputSequence() override;
  std::shared_ptr<GoalCheckMechanic> GetGoalCompletedCheckMechanic() override;
  Container EndOfTurnSequence() override;
  Container FullCascadeSequence() override;
  Steps MatchEventLoopingResponseSequence() override;
};
