/*
 * Puts a special customer in front of the level's own customers and works out how many targets to
 * ask for. The amount is fixed when the stage is set up, so it has to include targets that
 * generators will still drop later.
 */
#include "level/rules/modes/GatherModeLevelSession.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/board/BoardLayout.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/GatherGeneratorController.h"
#include "level/rules/modes/GatherModeSessionProfile.h"

bool GatherModeLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                                      std::shared_ptr<const LevelProfile> profile,
                                                      std::shared_ptr<const RequiredLevelDataProfile> data) {
  return dynamic_cast<const GatherModeSessionProfile*>(profile.get()) &&
         FulfillOrdersLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                             std::move(data));
}

void GatherModeLevelSession::SetupStage() {
  const BoardLayout& board = GetCommunicator<BoardCommunicator>()->Layout();
  // Ignores a queue that no generator uses: its targets never appear, so the level couldn't be won.
  int queued = 0;
  for (const auto& [key, element] : board.GetBoardElements()) {
    const auto* generators = As<GatherGeneratorController>(element.get());
    // Assigned, not added: two generators sharing a queue of 6 give 6, not 12. A generator without
    // a queue changes nothing.
    if (generators && generators->GatherQueue) queued = generators->GatherQueue->Amount;
  }
  // With 4 wanted elements on the board and 6 in the queue, the customer asks for 10.
  SetupStageWithFirstCustomer(GetGatherCharacterName(),
                              CountWhatCustomerWants(GetGatherCharacterName()) + queued);
}

bool GatherModeGoalCheckMechanic::CheckGoals() {
  return std::ranges::none_of(GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells(),
                              [](const Cell* cell) { return cell->GetElement<GatherTarget>(); });
}
