#pragma once

#include "level/rules/modes/FulfillOrdersLevelSession.h"

/// The first customer wants the board's boxes. The others are ordinary customers.
class UnpackingLevelSession : public FulfillOrdersLevelSession {
 public:
  using FulfillOrdersLevelSession::FulfillOrdersLevelSession;
  static const char* GetBoxesCharacterName() { return "Pell-LastBoxLevelTypeOnly"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void SetupStage() override;
  /// Counts all boxes on the board, whatever the customer ordered.
  int CalculateAmountOfPieces(const ICellRelationships& board, const ElementSet& order) const override;

 protected:
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;
};
