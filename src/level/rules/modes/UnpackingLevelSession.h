#pragma once

#include "level/rules/modes/FulfillOrdersLevelSession.h"

/// The first customer wants what is in the boxes of the board; the others come as usual.
class UnpackingLevelSession : public FulfillOrdersLevelSession {
 public:
  using FulfillOrdersLevelSession::FulfillOrdersLevelSession;
  static const char* GetBoxesCharacterName() { return "Pell-LastBoxLevelTypeOnly"; }

  bool PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                std::shared_ptr<const LevelProfile> profile,
                                std::shared_ptr<const RequiredLevelDataProfile> data) override;
  void SetupStage() override;
  /// The boxes, whatever the order.
  int CalculateAmountOfPieces(const ICellRelationships& board, const ElementSet& order) const override;

 protected:
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile& data) override;
};
