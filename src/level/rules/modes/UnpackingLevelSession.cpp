/*
 * An order level whose first customer wants the boxes on the board. It changes three things: what
 * counts as a wanted piece, which deliveries score as normal ones, and who stands first in the
 * queue. Turn flow and goal check come from the order session.
 */
#include "level/rules/modes/UnpackingLevelSession.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/rules/elements/Box.h"
#include "level/rules/modes/UnpackingSessionProfile.h"
#include "level/rules/scoring/KQScoreModule.h"

bool UnpackingLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                                     std::shared_ptr<const LevelProfile> profile,
                                                     std::shared_ptr<const RequiredLevelDataProfile> data) {
  return dynamic_cast<const UnpackingSessionProfile*>(profile.get()) &&
         FulfillOrdersLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                             std::move(data));
}

void UnpackingLevelSession::LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                                              const RequiredLevelDataProfile& data) {
  FulfillOrdersLevelSession::LoadCommunicatorsWithLevelProfile(profile, data);
  // The rule is set only if the score module is a KQScoreModule. It returns false for a delivered
  // Box and true for anything else.
  if (auto* score = dynamic_cast<KQScoreModule*>(GetCommunicator<ScoreCommunicator>()->Module.get()))
    score->IsNormalDeliveryInSpecialMode = [](const CellElement& delivered) { return !As<Box>(&delivered); };
}

void UnpackingLevelSession::SetupStage() {
  // The empty set is just a placeholder, since the override below ignores its order argument.
  SetupStageWithFirstCustomer(
      GetBoxesCharacterName(),
      CalculateAmountOfPieces(GetCommunicator<BoardCommunicator>()->CellRelationships(), {}));
}

// Decides by the element's id, not by an order or the Box class. The search is case-sensitive and
// adds at most 1 per element: "box_box" counts once, "Box" not at all.
int UnpackingLevelSession::CalculateAmountOfPieces(const ICellRelationships& board, const ElementSet&) const {
  int amount = 0;
  for (const Cell* cell : board.GetAllCells()) {
    cell->ForEachElement(
        [&](const CellElement& element) { amount += element.ElementId.find("box") != std::string::npos; });
  }
  return amount;
}
