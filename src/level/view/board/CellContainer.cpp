/*
 * Keeps an element's cell, its data and its view in step. The link to the view runs both ways, so
 * attaching and removing must change both ends.
 */
#include "level/view/board/CellContainer.h"

#include "level/view/board/CellElementView.h"

void ElementContainer::ApplyAttributes(CellElementPtr element) {
  UniqueId = element->UniqueId;
  Layer = element->ActiveLayerOnBoard;
  // Comes last, because the move empties the parameter read above.
  LastElement = std::move(element);
}

void ElementContainer::RemoveFromCell() {
  Container = nullptr;
}

CellElementView* ElementContainer::RemoveView() {
  CellElementView* view = GetView();
  View = nullptr;
  // May release the last reference to this container, so only the local variable is used
  // afterwards.
  if (view) view->LastContainer = nullptr;
  return view;
}

void ElementContainer::MoveToCell(CellContainerPtr cell, bool silently) {
  Container = std::move(cell);
  CellElementView* view = GetView();
  if (!view) return;
  // Set even for a silent move, so that a later MoveToCenter heads for the new cell.
  if (Container) view->ParentPosition = Container->CellOffset;
  if (!silently) view->Reposition(Container);
  Reorder(-1);
}

void ElementContainer::Refresh(CellElementPtr element) {
  ApplyAttributes(std::move(element));
  if (CellElementView* view = GetView()) view->ApplyAttributes(LastElement, *Accessor, true);
}

void ElementContainer::Reorder(int overrideNumber) {
  if (CellElementView* view = GetView()) view->Reorder(Container, this, overrideNumber);
}

void ElementContainer::AttachView(CellElementView* view) {
  if (!view) return;
  View = view;
  // Must precede Reposition, whose extensions ask the view for its cell through LastContainer.
  view->LastContainer = shared_from_this();
  view->ApplyAttributes(LastElement, *Accessor, false);
  Reorder(-1);
  view->Reposition(Container);
}
