/*
 * Runs the cascade: `Act` repeats ticks of dropping and refilling until a tick changes nothing,
 * then sends the collected steps to the view as one package. The board model is changed at once,
 * while steps are recorded alongside for the view to replay. `Directions` comes from the level
 * profile and can be replaced by the gravity extension just before the steps run, so a profile has
 * to be loaded before the first `Act`. The board's `MovementTick` is shared state: it numbers the
 * ticks and is stamped on elements as they move.
 */
#include "level/match3/cascade/CascadeMechanic.h"

#include <algorithm>

#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/cascade/CascadingElementGenerator.h"
#include "level/match3/elements/Tile.h"

CascadeMechanic::CascadeMechanic() {
  AddRequiredCommunicator<MatchThreeBoardCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

void CascadeMechanic::Install(std::shared_ptr<GravityExtension> extension) {
  // Set before `extension` is moved from below. The callback holds a plain pointer to this
  // mechanic, so it must not be called once the mechanic is gone.
  extension->ReplaceDirectionsAction = [this](auto directions) { ChangeDirections(std::move(directions)); };
  OptionalGravityExtension = std::move(extension);
}

void CascadeMechanic::AddToSession(ILevelSessionAccessor& session) {
  LevelMechanic::AddToSession(session);
  if (OptionalMovementExtension) OptionalMovementExtension->AddToSession(session);
  if (OptionalGravityExtension) OptionalGravityExtension->AddToSession(session);
  if (OptionalManipulationExtension) OptionalManipulationExtension->AddToSession(session);
}

void CascadeMechanic::LoadLevelProfile(const LevelProfile& profile) {
  LevelMechanic::LoadLevelProfile(profile);
  const ICellRelationships& relations = Board().CellRelationships();
  const std::vector<int>& drops = relations.GetDropDirections();
  // Only the first drop direction is kept, for when there is no gravity extension. With drops {2,
  // 3} it is 2; with none, the earlier value stays.
  if (!drops.empty()) _dropDirection = drops.front();
  // The order matters: `DoSteps` settles the first set completely before it starts on the second.
  Directions = {drops, relations.GetSlideDirections()};
}

MatchThreeBoardCommunicator& CascadeMechanic::Board() const {
  return *GetCommunicator<MatchThreeBoardCommunicator>();
}

bool CascadeMechanic::Act(bool withViewUpdate) {
  // Has to precede the steps, because it may replace `Directions`, which `DoSteps` reads.
  if (OptionalGravityExtension) OptionalGravityExtension->DoPreSteps();
  const std::shared_ptr<Results> results =
      OptionalMovementExtension ? OptionalMovementExtension->DoSteps() : DoSteps();
  // An idle cascade ends here, so neither the post steps nor a package follow.
  if (results->Steps.empty()) return false;
  // Needs the complete results, so it must run before the steps are moved into the package.
  if (OptionalManipulationExtension) OptionalManipulationExtension->DoPostSteps(*results);
  if (withViewUpdate) {
    auto package = std::make_shared<CascadeUpdatePackage>();
    package->Instructions = std::move(results->Steps);
    SendPackage(std::move(package));
  }
  return true;
}

int CascadeMechanic::GetActiveMovementDirection() const {
  return OptionalGravityExtension ? OptionalGravityExtension->GetActiveMovementDirection() : _dropDirection;
}

int CascadeMechanic::GetMovementTick() const {
  return Board().MovementTick;
}

std::shared_ptr<CascadeResults> CascadeMechanic::MakeEmptyResults() const {
  return OptionalManipulationExtension ? OptionalManipulationExtension->MakeEmptyResults()
                                       : std::make_shared<Results>();
}

std::shared_ptr<CascadeInnerResults> CascadeMechanic::MakeEmptyInnerResults() const {
  return OptionalManipulationExtension ? OptionalManipulationExtension->MakeEmptyInnerResults()
                                       : std::make_shared<InnerResults>();
}

std::shared_ptr<GenerationInformation> CascadeMechanic::BuildGenerationInformation() const {
  std::shared_ptr<GenerationInformation> info;
  if (OptionalGravityExtension) {
    info = OptionalGravityExtension->BuildGenerationInformation();
  } else {
    info = std::make_shared<GenerationInformation>();
    info->Data = &Board();
  }
  // With the flag off, the override keeps whatever value the information was built with.
  if (DoesUseDefaultGeneratorUponWinning) {
    info->ShouldOverrideAllGeneratorsWithTheDefault =
        GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted();
  }
  return info;
}

// The dropper must hold an element with a `CascadableTag`, since the result of the removal is used
// unchecked. Drops must be executed in the planned order, so that the receiver has been vacated by
// then.
std::shared_ptr<MoveStep> CascadeMechanic::DropElement(InnerResults& inner, Cell& dropper, Cell& receiver) {
  const CellElementPtr element = dropper.RemoveElementWithTag<CascadableTag>();
  static_cast<MatchThreeElement&>(*element).MovementTick = GetMovementTick();
  receiver.AddElement(element);
  auto step = std::make_shared<MoveStep>();
  // Derived from the two cells and not from the active movement direction, so that a slide reports
  // its own direction.
  step->MovementDirection =
      Board().CellRelationships().GetDirectionBetweenTwoNonAdjacentCells(dropper, receiver);
  step->FromPosition = dropper.GetPosition();
  step->ToPosition = receiver.GetPosition();
  step->ElementToMoveId = element->UniqueId;
  inner.Steps.push_back(step);
  return step;
}

std::shared_ptr<GenerationStep> CascadeMechanic::MakeGenerationStep(const CellElement& element,
                                                                    const Cell& placement) const {
  const ICellRelationships& relations = Board().CellRelationships();
  auto step = std::make_shared<GenerationStep>();
  step->MovementDirection = GetActiveMovementDirection();
  // The piece starts one position against the movement. If it moves down, it enters from the
  // position directly above its cell.
  step->FromPosition = relations.GetNeighboringPositionFromDirection(
      placement.GetPosition(), relations.GetOpposingDirection(step->MovementDirection));
  step->ToPosition = placement.GetPosition();
  step->Element = element.ExportProfile();
  return step;
}

std::shared_ptr<GenerationStep> CascadeMechanic::GenerateElement(InnerResults& inner,
                                                                 CascadingElementGenerator& generator,
                                                                 const GenerationInformation& info) {
  // The extension takes over completely, including adding the element to the cell and recording
  // the step.
  if (OptionalManipulationExtension)
    return OptionalManipulationExtension->GenerateElement(inner, generator, info);
  const MatchThreeElementPtr element = generator.GenerateElement(info);
  // Nothing is recorded without an element, so a tick in which no generator delivers and nothing
  // drops ends the loop.
  if (!element) return nullptr;
  generator.ParentCell->AddElement(element);
  element->MovementTick = GetMovementTick();
  auto step = MakeGenerationStep(*element, *generator.ParentCell);
  inner.Steps.push_back(step);
  return step;
}

std::shared_ptr<CascadeResults> CascadeMechanic::DoSteps() {
  std::shared_ptr<Results> results = MakeEmptyResults();
  for (const std::vector<int>& directions : Directions) DoStepsForDirections(directions, *results);
  return results;
}

void CascadeMechanic::DoStepsForDirections(const std::vector<int>& directions, Results& results) {
  for (;;) {
    // Raised before the work, so that elements moved in this tick carry its number. Starting at 10
    // with two active ticks, these are 11 and 12; the empty third raises it to 13, and the
    // decrement after the loop returns it to 12.
    ++Board().MovementTick;
    const std::shared_ptr<InnerResults> inner = MakeEmptyInnerResults();
    // Drops come first, so that a generator cell vacated in this tick can be refilled in the same
    // tick.
    AttemptDrops(directions, *inner);
    AttemptGenerations(*inner);
    if (inner->Steps.empty()) break;
    results.Add(*inner);
  }
  --Board().MovementTick;
}

// Plans all moves before making any, so that a whole column can shift by one cell in a tick. Take
// A above B above an empty cell. If A is examined first, B still blocks it; B is then paired with
// the empty cell, and the next pass pairs A with B's cell. A last pass adds nothing and ends the
// planning.
void CascadeMechanic::AttemptDrops(const std::vector<int>& directions, InnerResults& inner) {
  const ICellRelationships& relations = Board().CellRelationships();
  std::vector<Cell*> cells = relations.GetAllCells();
  // Pairs of dropper and receiver, in order of execution. Each receiver is empty or is emptied by an earlier
  // pair.
  std::vector<std::pair<Cell*, Cell*>> drops;
  const auto isDropper = [&](const Cell* cell) {
    return std::any_of(drops.begin(), drops.end(), [&](const auto& drop) { return drop.first == cell; });
  };
  const auto isReceiver = [&](const Cell* cell) {
    return std::any_of(drops.begin(), drops.end(), [&](const auto& drop) { return drop.second == cell; });
  };
  size_t before;
  do {
    before = drops.size();
    // Shuffled anew for each pass, so that no cell has a fixed advantage when several compete for
    // one receiver.
    LevelSessionRandomManager::Shuffle(cells);
    for (Cell* cell : cells) {
      if (isDropper(cell)) continue;
      const auto* falling = cell->GetActiveTag<CascadableTag>();
      if (!falling) continue;
      for (Cell* next : relations.GetAllNeighborsRandomizedFromDirectionSet(*cell, directions)) {
        // A cell receives at most one element per tick. An occupied cell qualifies only if its own
        // element is already planned to leave.
        if (isReceiver(next) || (!isDropper(next) && next->HasElementOnLayer<MainLayer>()) ||
            next->IsBlockingTagOnLayer<CascadableTag>(MainLayer::ClassKind) ||
            !next->IsElementAllowedOnCell(relations, *falling->Element, true)) {
          continue;
        }
        drops.emplace_back(cell, next);
        // One target per element; without this, the same element would be planned into several
        // cells.
        break;
      }
    }
  } while (drops.size() != before);
  for (const auto& [dropper, receiver] : drops) DropElement(inner, *dropper, *receiver);
}

void CascadeMechanic::AttemptGenerations(InnerResults& inner) {
  // Built once per tick, so all generators in this pass see the same information.
  const std::shared_ptr<GenerationInformation> info = BuildGenerationInformation();
  const std::vector<Cell*> cells = Board().CellRelationships().GetAllCells();
  for (Cell* cell : cells) {
    auto* generator = cell->GetElement<CascadingElementGenerator>();
    if (!generator || cell->HasElementOnLayer<MainLayer>() ||
        cell->IsBlockingTagOnLayer<CascadableTag>(MainLayer::ClassKind)) {
      continue;
    }
    // Which element will come out is not known yet, so a plain tile is used to test whether the
    // cell accepts pieces.
    const auto example = Board().Layout().Make<Tile>();
    if (example && cell->IsElementAllowedOnCell(Board().CellRelationships(), *example, false) &&
        generator->CanGenerateElement(*info)) {
      GenerateElement(inner, *generator, *info);
    }
  }
}
