/*
 * Replaces the goal check of the general level with one that looks for a truck on a house. The
 * session accepts a truck profile alone and leaves the rest of the flow to the base class.
 */
#include "level/rules/modes/TruckinLevelSession.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/rules/elements/Truck.h"
#include "level/rules/modes/TruckinSessionProfile.h"

namespace {

class TruckinGoalCheckMechanic : public GoalCheckMechanic {
 public:
  KIND(TruckinGoalCheckMechanic, GoalCheckMechanic)
  bool CheckGoals() override {
    // One truck on a house is enough: with two trucks, the level is won when the first arrives. A
    // board without trucks never meets the goal.
    return std::ranges::any_of(GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells(),
                               [](const Cell* cell) {
                                 // Null for a cell without a truck, hence the test before
                                 // IsOnAHouse.
                                 const auto* truck = cell->GetElement<Truck>();
                                 return truck && truck->IsOnAHouse();
                               });
  }
};

}  // namespace

bool TruckinLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                                   std::shared_ptr<const LevelProfile> profile,
                                                   std::shared_ptr<const RequiredLevelDataProfile> data) {
  return dynamic_cast<const TruckinSessionProfile*>(profile.get()) &&
         KQGeneralLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                         std::move(data));
}

std::shared_ptr<GoalCheckMechanic> TruckinLevelSession::GetGoalCompletedCheckMechanic() {
  return std::make_shared<TruckinGoalCheckMechanic>();
}
