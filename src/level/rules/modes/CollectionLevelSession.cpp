/*
 * Runs a level in which one customer orders pieces to be collected from the board. Loading adds an
 * order module to the stage, and building gives it a single order, whose amount comes from the
 * level or is counted on the board. The sequence methods extend the general session with order
 * delivery and customer taunts.
 */
#include "level/rules/modes/CollectionLevelSession.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/stages/OrderModule.h"
#include "level/rules/modes/CollectionSessionProfile.h"
#include "level/rules/modes/FulfillOrdersLevelSession.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"

// The cast comes first because the profile is moved in the second half. A wrong type gives false.
bool CollectionLevelSession::PopulateWithLevelProfile(std::shared_ptr<const NodeProfile> node,
                                                      std::shared_ptr<const LevelProfile> profile,
                                                      std::shared_ptr<const RequiredLevelDataProfile> data) {
  return dynamic_cast<const CollectionSessionProfile*>(profile.get()) &&
         KQGeneralLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                         std::move(data));
}

void CollectionLevelSession::LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                                               const RequiredLevelDataProfile& data) {
  KQGeneralLevelSession::LoadCommunicatorsWithLevelProfile(profile, data);
  auto orders = MakeOrderModule(GetGlobalProfile(), 1);
  // Without a module, BuildSession later finds none and returns before it sends the stage.
  if (!orders) return;
  orders->ShouldCustomersStartAtTheTable = true;
  GetCommunicator<StageCommunicator>()->AddModule(std::move(orders));
}

void CollectionLevelSession::BuildSession(const LevelProfile& profile,
                                          const RequiredLevelDataProfile& global) {
  // The base class must build first, because the count below reads the cells of the board.
  KQGeneralLevelSession::BuildSession(profile, global);
  auto& stage = *GetCommunicator<StageCommunicator>();
  const auto* level = dynamic_cast<const CollectionSessionProfile*>(&profile);
  auto* orders = stage.GetModuleAs<OrderModule>();
  if (!level || !orders) return;
  // A missing customer and an empty name both lead to the default name.
  const bool hasName = level->Customer && !level->Customer->CustomerName.empty();
  const std::string name = hasName ? level->Customer->CustomerName : GetDefaultCustomerName();
  int amount = level->OverridingCustomerAmount;
  // An amount of 5 is used as it is, while 0 or less means counting the matching pieces on the
  // board.
  if (amount < 1) {
    amount = CalculateAmountOfCollectionPieces(GetCommunicator<BoardCommunicator>()->CellRelationships(),
                                               orders->GetDesiredOrderByCustomerName(name));
  }
  // The order is added before the package is made, so that the stage sent out includes it.
  orders->AddCustomerOrder(name, amount);
  GetExporter().Send(stage.MakeStageCreationPackage());
}

int CollectionLevelSession::CalculateAmountOfCollectionPieces(const ICellRelationships& board,
                                                              const ElementSet& order) {
  int amount = 0;
  for (const Cell* cell : board.GetAllCells()) {
    for (const CellElement* element : cell->GetElements()) {
      if (!order.ContainsElement(*element)) continue;
      const auto* layers = element->GetExtension<LayeredElementExtension>();
      // A piece counts once plus once for each layer: one with 2 layers gives 3, and together with
      // a plain piece the total is 4.
      amount += 1 + (layers ? layers->AmountOfLayers : 0);
      // At most one element counts in each cell, the first that matches the order.
      break;
    }
  }
  return amount;
}

KQLevelSession::Steps CollectionLevelSession::MatchEventLoopingResponseSequence() {
  Steps response = KQGeneralLevelSession::MatchEventLoopingResponseSequence();
  // Delivery is placed ahead of the crush step, which the general sequence has to contain.
  response->InsertMechanicBeforeMechanicType<OrderDeliveryMechanic, KQCrushMechanic>();
  return response;
}

std::shared_ptr<GoalCheckMechanic> CollectionLevelSession::GetGoalCompletedCheckMechanic() {
  return std::make_shared<GoalCheckMechanic>();
}

// The taunt step follows the general end-of-turn steps.
KQLevelSession::Container CollectionLevelSession::EndOfTurnSequence() {
  Container end = KQGeneralLevelSession::EndOfTurnSequence();
  auto steps = std::make_shared<LevelMechanicSequence>();
  steps->AddMechanic<CustomerTauntMechanic>();
  end->AddSequence(std::move(steps));
  return end;
}
