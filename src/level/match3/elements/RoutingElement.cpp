/*
 * Lets one element occupy a rectangle of cells. When the board is linked, the extension puts
 * routing elements into the extra cells and points them back at the covering element, the head.
 * From then on a routing element passes events and unlinking on to its head. The extension holds
 * its tails through shared pointers while a tail holds its head weakly, so the two sides form no
 * ownership cycle.
 */
#include "level/match3/elements/RoutingElement.h"

#include <algorithm>

#include "level/engine/board/BoardLayout.h"
#include "level/engine/board/SquareLayout.h"

CellElementPtr RoutingElement::Copy() const {
  CellElementPtr copy = MatchThreeElement::Copy();
  // The copy still points at the original's head until RouteOnPosition sets a new one.
  static_cast<RoutingElement&>(*copy).Head = Head;
  return copy;
}

void RoutingElement::Unlink() {
  MatchThreeElement::Unlink();
  if (const CellElementPtr head = Head.lock()) head->Unlink();
}

bool RoutingElement::CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                                             LevelSequence* seq) {
  // If the head is gone, the routing element declines the event instead of answering for itself.
  const CellElementPtr head = Head.lock();
  return head && head->CanReactToMechanicEvent(boardEvent, comm, seq);
}

void RoutingElement::ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent,
                                          LevelCommunicationAccessor& comm, LevelSequence* seq) {
  if (const CellElementPtr head = Head.lock()) head->ReactToMechanicEvent(boardEvent, comm, seq);
}

std::unique_ptr<CellElementExtension> MultiCellExtension::Copy() const {
  auto copy = std::make_unique<MultiCellExtension>();
  copy->ExampleRoutingElement = ExampleRoutingElement;
  copy->TailElements = TailElements;
  copy->Size = Size;
  return copy;
}

void MultiCellExtension::LoadConfig(const ElementConfiguration& config) {
  if (const auto configuration = config.GetConfig<MultiCellConfiguration>()) Size = configuration->Size;
}

void MultiCellExtension::LinkBoard(BoardLayout& board) {
  if (!Element->ParentCell) return;
  const CellPosition head = Element->ParentCell->GetPosition();
  for (int i = 0; i < std::abs(Size.X); ++i) {
    for (int j = 0; j < std::abs(Size.Y); ++j) {
      // Offset 0,0 is the head's own cell and must not be routed, or the head would be replaced. A
      // Size of 2 by 3 visits six offsets and routes the other five.
      if (i == 0 && j == 0) continue;
      const CellPosition beside =
          board.GetNeighboringPositionFromDirectionWithDepth(head, SquareDirection::Right, i);
      RouteOnPosition(board,
                      board.GetNeighboringPositionFromDirectionWithDepth(beside, SquareDirection::Top, j));
    }
  }
}

void MultiCellExtension::RouteOnPosition(BoardLayout& board, CellPosition newPosition) {
  Cell* cell = board.GetCellForPosition(newPosition);
  // Positions without a cell are skipped, so the rectangle may reach past the cells of the board.
  if (!cell) return;
  CellElement* there = cell->GetElementOnLayer(*Element->AllowedLayer);
  auto* routing = As<RoutingElement>(there);
  if (!routing) {
    cell->RemoveElement(there);
    CellElementPtr made = ExampleRoutingElement ? board.Make(ExampleRoutingElement->ElementId) : nullptr;
    routing = As<RoutingElement>(made.get());
    if (!routing) return;
    cell->AddElement(std::move(made));
  }
  // This also runs for a routing element that was already in the cell, so its events go to the
  // current head.
  routing->Head = Element->weak_from_this();
  // Elements can be linked more than once, so add each tail only once.
  const CellElementPtr tail = routing->shared_from_this();
  if (std::find(TailElements.begin(), TailElements.end(), tail) == TailElements.end())
    TailElements.push_back(tail);
}

void MultiCellExtension::UnLinkBoard(BoardLayout& board) {
  // Keeps this extension alive: the cell may hold the last reference to the element.
  const CellElementPtr head = Element->shared_from_this();
  if (head->ParentCell) head->ParentCell->RemoveElement(head.get());
  for (const CellElementPtr& tail : TailElements) {
    if (tail->ParentCell) tail->ParentCell->RemoveElement(tail.get());
  }
}
