/*
 * Covers an open end of a conveyor with a hood, which is a separate element view. Each reposition
 * first looks for an end that leads off the board. If there is none, a delayed second check looks
 * for an end whose neighbour isn't a section leading back here. A section gets at most one hood,
 * and it keeps that hood until Cleanup.
 */
#include "level/view/board/ConveyorSectionViewExtension.h"

#include "level/engine/board/BoardLayout.h"
#include "level/match3/board/GeneratorLayer.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/board/KQCellElementView.h"

namespace {

/// Direction codes of the two sides where pieces enter and leave this conveyor section. Empty for other
/// elements.
std::vector<int> DirectionsOf(const CellElement* element) {
  const auto* belt =
      As<ConveyorSection>(element) ? element->GetExtension<ParallelDirectionalExtension>() : nullptr;
  if (!belt || !belt->Direction) return {};
  return {belt->Direction->H, belt->Direction->K};
}

}  // namespace

bool ConveyorSectionViewExtension::Supports(const CellElement& element) const {
  return As<ConveyorSection>(&element);
}

void ConveyorSectionViewExtension::RespondToReposition() {
  const auto position = View->LastPosition();
  const auto directions = DirectionsOf(View->LastElement.get());
  if (!position || _hood) return;
  for (const int direction : directions) {
    if (!_hood && !Accessor->GetCellView(Accessor->GetEmptyLayout()->Neighbor(*position, direction)))
      SetupHood(*position, direction);
  }
  if (_hood || directions.empty()) return;
  // The second check reads elements on neighbouring cells, so it is deferred rather than run
  // during placement. By then the view may be gone or cleaned, hence the handle and the new search
  // for the extension.
  Accessor->Delay(
      [view = Handle<CellElementView>(View)] {
        auto* section = view ? view->GetExtension<ConveyorSectionViewExtension>() : nullptr;
        if (section) section->CloseEndOnBoard();
      },
      0);
}

void ConveyorSectionViewExtension::CloseEndOnBoard() {
  const auto position = View->LastPosition();
  if (!position) return;
  for (const int direction : DirectionsOf(View->LastElement.get())) {
    if (!_hood && !IsJoinedTo(Accessor->GetEmptyLayout()->Neighbor(*position, direction), *position))
      SetupHood(*position, direction);
  }
}

// A neighbouring section counts only if one of its own two ends points back to this position. One
// that runs crosswise past this end doesn't, and the end gets a hood.
bool ConveyorSectionViewExtension::IsJoinedTo(CellPosition neighbor, CellPosition position) const {
  const ElementContainerPtr section =
      Accessor->GetElementOnCellOnLayer<LayoutEditLayer>(Accessor->GetCellView(neighbor));
  return std::ranges::any_of(
      DirectionsOf(section ? section->LastElement.get() : nullptr),
      [&](int direction) { return Accessor->GetEmptyLayout()->Neighbor(neighbor, direction) == position; });
}

void ConveyorSectionViewExtension::SetupHood(CellPosition position, int direction) {
  const CellElementPtr element = Accessor->GetEmptyLayout()->Make<ConveyorHood>();
  _hood = element ? dynamic_cast<KQCellElementView*>(Accessor->MakeElementView(*element, true)) : nullptr;
  if (!_hood) return;
  _hood->ApplyAttributes(element, *Accessor, false);
  // In front of the pieces in this row, which appear from under the hood.
  const int layers = KQBoardFactory::GetNumberOfLayers();
  _hood->HandDisplayLayer("Level_Board_Contents");
  // Each row spans one full set of layers, and a smaller A gives a higher order. With 10 layers
  // and a height of 9, row 3 gets 10 + 6 * 10 = 70 and row 4 gets 60.
  _hood->HandleDisplayOrder(layers + (KQBoardFactory::GetDefaultSize().Y - position.A) * layers);
  // The hood isn't attached to a container that would place it, so it copies this view's position.
  _hood->ParentPosition = View->ParentPosition;
  _hood->GetTransform().SetPosition(View->GetTransform().Position());
  _hood->AddState(KQCellElementView::GetElementStateForSquareDirection(direction));
}

void ConveyorSectionViewExtension::Cleanup() {
  if (_hood) _hood->Destroy();
  // Cleared so that a later setup can create a hood again.
  _hood = nullptr;
}
