/*
 * Adds customer orders to the general level. Loading puts the level's customers into an order
 * module on the stage communicator, building then sends the stage to the view, and the sequence
 * overrides slot the order mechanics into the turn. Modes with a special customer override
 * SetupStage and call SetupStageWithFirstCustomer, which builds another module with that customer
 * in front. Loading must come before building, because SetupStage reads the communicator.
 */
#include "level/rules/modes/FulfillOrdersLevelSession.h"

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/board/Cell.h"
#include "level/engine/board/ICellRelationships.h"
#include "level/engine/profiles/ElementSet.h"
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/match3/stages/OrderModule.h"
#include "level/match3/stages/OrderQueueMechanic.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

namespace {

constexpr int NumberOfPlacesAtTheCounter = 3;

template <class Mechanic>
std::shared_ptr<LevelMechanicSequence> MakeOrderSteps(SequenceExitCondition exit) {
  auto steps = std::make_shared<LevelMechanicSequence>();
  steps->ExitCondition = exit;
  steps->AddMechanic<Mechanic>();
  return steps;
}

}  // namespace

std::shared_ptr<OrderModule> MakeOrderModule(const std::shared_ptr<const RequiredLevelDataProfile>& data,
                                             int places) {
  const auto* global = dynamic_cast<const KQRequiredLevelDataProfile*>(data.get());
  if (!global) return nullptr;
  // The presets pointer shares ownership of the whole data object but points at its
  // CustomerPresets member, so the data stays alive as long as the module keeps the pointer.
  return std::make_shared<OrderModule>(
      std::shared_ptr<const CustomerPresetsProfile>(data, &global->CustomerPresets), places,
      global->GetOrderNamesByCustomerName(), global->GetElementSetsByOrderName());
}

bool FulfillOrdersLevelSession::PopulateWithLevelProfile(
    std::shared_ptr<const NodeProfile> node, std::shared_ptr<const LevelProfile> profile,
    std::shared_ptr<const RequiredLevelDataProfile> data) {
  // The type test runs before the pointers are moved, since && evaluates its left side first. A
  // profile of another type gives false and never reaches the base class.
  return dynamic_cast<const FulfillOrdersSessionProfile*>(profile.get()) &&
         KQGeneralLevelSession::PopulateWithLevelProfile(std::move(node), std::move(profile),
                                                         std::move(data));
}

void FulfillOrdersLevelSession::LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                                                  const RequiredLevelDataProfile& data) {
  KQGeneralLevelSession::LoadCommunicatorsWithLevelProfile(profile, data);
  const auto* level = dynamic_cast<const FulfillOrdersSessionProfile*>(&profile);
  auto orders = MakeOrderModule(GetGlobalProfile(), NumberOfPlacesAtTheCounter);
  if (!level || !orders) return;
  for (const auto& customer : level->Customers) {
    orders->AddCustomerOrder(customer->CustomerName, customer->AmountRequested);
  }
  GetCommunicator<StageCommunicator>()->AddModule(std::move(orders));
}

void FulfillOrdersLevelSession::BuildSession(const LevelProfile& profile,
                                             const RequiredLevelDataProfile& global) {
  KQGeneralLevelSession::BuildSession(profile, global);
  // Virtual, and called last: derived modes count pieces on the board here, so it follows the base
  // class's build.
  SetupStage();
}

void FulfillOrdersLevelSession::SetupStage() {
  GetExporter().Send(GetCommunicator<StageCommunicator>()->MakeStageCreationPackage());
}

// Starts a new module, because the one filled during loading already begins with the level's
// customers. A level with two customers ends up with three orders, the special one first.
void FulfillOrdersLevelSession::SetupStageWithFirstCustomer(const std::string& name, int amount) {
  auto orders = MakeOrderModule(GetGlobalProfile(), NumberOfPlacesAtTheCounter);
  const auto* level = dynamic_cast<const FulfillOrdersSessionProfile*>(GetLevelProfile().get());
  if (!orders || !level) return;
  orders->AddCustomerOrder(name, amount);
  for (const auto& customer : level->Customers)
    orders->AddCustomerOrder(customer->CustomerName, customer->AmountRequested);
  GetCommunicator<StageCommunicator>()->AddModule(std::move(orders));
  // The qualified name skips virtual dispatch. A plain SetupStage() would call the override that
  // led here and recurse without end.
  FulfillOrdersLevelSession::SetupStage();
}

// Counts through the virtual CalculateAmountOfPieces, so a derived mode can change what counts.
// Gives 0 if the global data is of another type or the customer has no element set.
int FulfillOrdersLevelSession::CountWhatCustomerWants(const std::string& name) {
  const auto* global = dynamic_cast<const KQRequiredLevelDataProfile*>(GetGlobalProfile().get());
  const ElementSet* order = global ? global->GetElementSetForCustomer(name) : nullptr;
  return order ? CalculateAmountOfPieces(GetCommunicator<BoardCommunicator>()->CellRelationships(), *order)
               : 0;
}

int FulfillOrdersLevelSession::CalculateAmountOfPieces(const ICellRelationships& board,
                                                       const ElementSet& order) const {
  int amount = 0;
  for (const Cell* cell : board.GetAllCells()) {
    // Adds 1 for each accepted element, so a cell with two accepted layers adds 2.
    for (const CellElement* element : cell->GetElements()) amount += order.ContainsElement(*element);
  }
  return amount;
}

KQLevelSession::Steps FulfillOrdersLevelSession::StartingGameFlowSequence() {
  Steps start = KQGeneralLevelSession::StartingGameFlowSequence();
  // Puts the queue mechanic ahead of the game start; later turns run it through
  // GetBeginningOfTurnSequence, which replaces the base sequence instead of extending it.
  start->InsertMechanicBeforeMechanicType<OrderQueueMechanic, KQGameStartMechanic>();
  return start;
}

KQLevelSession::Sequence FulfillOrdersLevelSession::GetBeginningOfTurnSequence() {
  return MakeOrderSteps<OrderQueueMechanic>(SequenceExitCondition::OnSingleIteration);
}

KQLevelSession::Sequence FulfillOrdersLevelSession::PlayerInputSequence() {
  Sequence input = KQGeneralLevelSession::PlayerInputSequence();
  // The cast is unchecked, so the base class must return a LevelMechanicSequence. The reference
  // makes the changes land in the returned object.
  auto& steps = static_cast<LevelMechanicSequence&>(*input);
  // Customers react in the same cycle in which a piece is touched.
  steps.IterationMode = SequenceIterationMode::RunThroughAll;
  steps.AddMechanic<ReactToFirstTouchMechanic>();
  return input;
}

std::shared_ptr<GoalCheckMechanic> FulfillOrdersLevelSession::GetGoalCompletedCheckMechanic() {
  return std::make_shared<GoalCheckMechanic>();
}

KQLevelSession::Container FulfillOrdersLevelSession::EndOfTurnSequence() {
  Container end = KQGeneralLevelSession::EndOfTurnSequence();
  end->AddSequence(MakeOrderSteps<CustomerTauntMechanic>(SequenceExitCondition::OnSingleIteration));
  return end;
}

KQLevelSession::Container FulfillOrdersLevelSession::FullCascadeSequence() {
  Container cascade = KQGeneralLevelSession::FullCascadeSequence();
  // Completed orders are handled ahead of the cascade sequence, and the step repeats until a pass
  // has no success.
  cascade->InsertSequenceBeforeSequenceId(
      MakeOrderSteps<OrderCompleteMechanic>(SequenceExitCondition::OnUnsuccessfulLoop), SequenceCascade);
  return cascade;
}

KQLevelSession::Steps FulfillOrdersLevelSession::MatchEventLoopingResponseSequence() {
  Steps response = KQGeneralLevelSession::MatchEventLoopingResponseSequence();
  // Delivery comes first, so an ordered piece can go to its customer before the crush mechanic
  // acts on it.
  response->InsertMechanicBeforeMechanicType<KQOrderDeliveryMechanic, KQCrushMechanic>();
  return response;
}
