#include "level/view/board/ConveyorSectionViewExtension.h"

#include "level/engine/board/BoardLayout.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/obstacles/ConveyorSection.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/board/KQCellElementView.h"

bool ConveyorSectionViewExtension::Supports(const CellElement& element) const {
  return As<ConveyorSection>(&element);
}

void ConveyorSectionViewExtension::RespondToReposition() {
  const auto position = View->LastPosition();
  const auto* belt = position && View->LastElement
                         ? View->LastElement->GetExtension<ParallelDirectionalExtension>()
                         : nullptr;
  if (!belt || !belt->Direction) return;
  for (const int direction : {belt->Direction->H, belt->Direction->K}) {
    if (!_hood && !Accessor->GetCellView(Accessor->GetEmptyLayout()->Neighbor(*position, direction)))
      SetupHood(*position, direction);
  }
}

void ConveyorSectionViewExtension::SetupHood(CellPosition position, int direction) {
  const CellElementPtr element = Accessor->GetEmptyLayout()->Make<ConveyorHood>();
  _hood = element ? dynamic_cast<KQCellElementView*>(Accessor->MakeElementView(*element, true)) : nullptr;
  if (!_hood) return;
  _hood->ApplyAttributes(element, *Accessor, false);
  // Above whatever comes out from under it, also in the row before.
  const int layers = KQBoardFactory::GetNumberOfLayers();
  _hood->HandDisplayLayer("Level_Board_Contents");
  _hood->HandleDisplayOrder(layers + (KQBoardFactory::GetDefaultSize().Y - position.A) * layers);
  _hood->ParentPosition = View->ParentPosition;
  _hood->GetTransform().SetPosition(View->GetTransform().Position());
  _hood->AddState(KQCellElementView::GetElementStateForSquareDirection(direction));
}

void ConveyorSectionViewExtension::Cleanup() {
  if (_hood) _hood->Destroy();
  _hood = nullptr;
}
