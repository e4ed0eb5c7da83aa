/*
 * Shifts what lies on a belt by one section in response to a PostResponseEvent. The profile
 * supplies an ordered list of positions, which FindBelt turns into cells on the first query and
 * checks section by section. The move takes elements out of one cell and puts them into the next,
 * and a single package reports all the moves. The cells stay cached in the controller, so later
 * changes to the sections are not noticed.
 */
#include "level/rules/obstacles/ConveyorBeltController.h"

#include "framework/core/Log.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSequence.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/rules/obstacles/UnaffectedTag.h"

namespace {

const Logger logger("ConveyorBeltController");

}  // namespace

void ConveyorBeltControllerProfile::Describe(Fields& fields) {
  BoardElementProfile::Describe(fields);
  fields("BeltPositions", BeltPositions);
}

void ConveyorMoveItem::Describe(Fields& fields) {
  fields("ElementMovedId", ElementMovedId);
  fields("LocationMovedFrom", LocationMovedFrom);
  fields("LocationMovedTo", LocationMovedTo);
}

void ConveyorMoveUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ElementsMoved", ElementsMoved);
}

// _belt is not copied, because its cells belong to the board on which this controller looked them
// up. The copy does its own search.
std::shared_ptr<BoardElement> ConveyorBeltController::Copy() const {
  auto copy = std::make_shared<ConveyorBeltController>();
  copy->BeltPositions = BeltPositions;
  return copy;
}

void ConveyorBeltController::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  BoardElement::ImportProfile(profile, creator);
  if (const auto* belt = As<ConveyorBeltControllerProfile>(&profile)) BeltPositions = belt->BeltPositions;
}

std::shared_ptr<BoardElementProfile> ConveyorBeltController::MakeProfile() const {
  return std::make_shared<ConveyorBeltControllerProfile>();
}

std::shared_ptr<BoardElementProfile> ConveyorBeltController::ExportProfile() const {
  auto profile = BoardElement::ExportProfile();
  static_cast<ConveyorBeltControllerProfile&>(*profile).BeltPositions = BeltPositions;
  return profile;
}

ConveyorBeltController::Cells ConveyorBeltController::FindBelt(const ICellRelationships& board) const {
  Cells belt;
  const ConveyorSection* last = nullptr;
  for (const PositionProfile& position : BeltPositions) {
    Cell* cell = board.GetCellForPosition(position);
    const auto* section = cell ? cell->GetElement<ConveyorSection>() : nullptr;
    // One missing cell, missing section or wrong connection rejects the whole belt. The link from
    // the last section back to the first is not checked, so an open belt is valid.
    if (!section || (last && !last->CanConnectSection(board, *section))) {
      belt.clear();
      break;
    }
    belt.push_back(cell);
    last = section;
  }
  if (belt.empty()) logger.Error("Invalid Conveyor Belt");
  return belt;
}

std::vector<CellElement*> ConveyorBeltController::FindCarried(const Cell& cell) {
  // The cell must hold a ConveyorSection. Only elements on layers above it travel, so the section
  // itself stays.
  const int beltOrder = cell.GetElement<ConveyorSection>()->ActiveLayerOnBoard->Order;
  std::vector<CellElement*> carried;
  cell.ForEachElement([&](CellElement& element) {
    if (element.ActiveLayerOnBoard->Order > beltOrder && !UnaffectedTag::IsUnaffected<MechanicTag>(element))
      carried.push_back(&element);
  });
  return carried;
}

bool ConveyorBeltController::CanReactToMechanicEvent(const BoardEvent& boardEvent,
                                                     LevelCommunicationAccessor& comm, LevelSequence*) {
  if (!_belt) _belt = FindBelt(comm.GetCommunicator<BoardCommunicator>()->CellRelationships());
  // One blocked section stops the whole belt. An empty belt passes this test, which is why
  // ReactToMechanicEvent checks for it.
  return As<PostResponseEvent>(&boardEvent) && std::ranges::none_of(*_belt, [](const Cell* cell) {
           return cell->IsBlockingTagOnLayer<MechanicTag>(LayoutEditLayer::ClassKind);
         });
}

void ConveyorBeltController::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>&,
                                                  LevelCommunicationAccessor&, LevelSequence* seq) {
  if (!_belt || _belt->empty()) return;
  auto package = std::make_shared<ConveyorMoveUpdatePackage>();
  const size_t count = _belt->size();
  std::vector<CellElementPtr> travelling;
  // Each section is emptied before it receives elements. The last section is visited twice: first to empty
  // it, finally to fill it.
  for (size_t step = 0; step <= count; ++step) {
    // With 3 sections the steps visit indexes 2, 0, 1 and 2. What leaves 2 in step 0 enters 0 in
    // step 1, and the last step finds 2 empty and fills it from 1.
    Cell& cell = *(*_belt)[(step + count - 1) % count];
    std::vector<CellElementPtr> taken;
    for (CellElement* element : FindCarried(cell)) {
      const Cell& next = *(*_belt)[step % count];
      package->ElementsMoved.push_back({element->UniqueId, cell.GetPosition(), next.GetPosition()});
      // The returned pointer keeps the element alive while it is on no cell.
      taken.push_back(cell.RemoveElement(element));
    }
    for (CellElementPtr& element : travelling) cell.AddElement(std::move(element));
    travelling = std::move(taken);
  }
  seq->SendPackage(std::move(package), "");
}
