#pragma once

#include "level/rules/session/KQGeneralLevelSession.h"

class ElementSet;
class OrderModule;

/// Creates an order module without customers. places: number of customers served at the same time. Returns
/// null if the data doesn't belong to this game.
std::shared_ptr<OrderModule> MakeOrderModule(const std::shared_ptr<const RequiredLevelDataProfile>& data,
                                             int places);

/// Customers want certain pieces. Up to three are served at the same time. The level is won when all are
/// served. Subclassed by modes with special customers.
class FulfillOrdersLevelSession : public KQGeneralLevelSession {
 public:
  using KQGeneralLevelSession::KQGeneralLevelSession;

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void BuildSession(const LevelProfile& profile, const RequiredLevelDataProfile& global) override;
  /// Sends the stage with its customers to the view.
  virtual void SetupStage();
  /// Counts the elements that the order accepts, on all layers of the board.
  virtual int CalculateAmountOfPieces(const ICellRelationships& board, const ElementSet& order) const;

 protected:
  /// For modes with a special customer, who comes before the level's customers.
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
