/*
 * Adapts the picture of a board element to a property it has: remaining layers, falling, a
 * direction or a size of several cells. Supports asks the element for the matching extension or
 * tag, and the other methods then work on the View of the base class. Where the data or view they
 * need is missing, they do nothing. Only the layered extension keeps state between calls: its lock
 * and the last number shown.
 */
#include "level/view/board/LayeredViewExtension.h"

#include "level/match3/elements/DirectionalExtension.h"
#include "level/match3/elements/LayeredElementExtension.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/match3/elements/RoutingElement.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/ElementDispenser.h"
#include "level/rules/powerups/LineClearPowerup.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/board/KQCellElementView.h"

namespace {

// True only if the count equals the number of hits at which an energizer or dispenser releases.
// Other elements never count as refilled, so their shown layers can only go down.
bool IsRefilled(const CellElement& element, int layers) {
  if (const auto* energizer = As<ColorEnergizer>(&element))
    return layers == energizer->GetNumberOfHitsForRelease();
  const auto* dispenser = As<ElementDispenser>(&element);
  return dispenser && layers == dispenser->GetNumberOfHitsForRelease();
}

}  // namespace

bool LayeredViewExtension::Supports(const CellElement& element) const {
  return element.GetExtension<LayeredElementExtension>();
}

bool LayeredViewExtension::ApplyAttributes(const CellElementPtr& element, bool) {
  auto* layers = element->GetExtension<LayeredElementExtension>();
  auto* view = dynamic_cast<KQCellElementView*>(View);
  if (!layers || !view || AreLayersLocked) return false;
  // Writes the lower number back into the element too. After 2 was shown, a package with 3 is cut
  // to 2, but a dispenser with 3 hits for release keeps its 3. The first call changes nothing, as
  // _previousLayers starts at the largest int.
  if (!IsRefilled(*element, layers->AmountOfLayers))
    layers->AmountOfLayers = std::min(layers->AmountOfLayers, _previousLayers);
  _previousLayers = layers->AmountOfLayers;
  const auto& states = KQCellElementView::LayeredStates();
  // A negative number or one beyond the table would index outside it, so such elements get None.
  const bool isKnown = _previousLayers >= 0 && _previousLayers < static_cast<int>(states.size());
  view->AddState(isKnown ? states[_previousLayers] : ElementStateOptions::None);
  return true;
}

bool MoverViewExtension::Supports(const CellElement& element) const {
  return element.HasTag<CascadableTag>();
}

void MoverViewExtension::BeginMove(int direction) {
  auto* view = dynamic_cast<KQCellElementView*>(View);
  if (!view) return;
  view->AddState(KQCellElementView::GetElementStateForSquareDirection(direction));
  view->AddPersistantAnimation(ElementAnimationOptions::Cascade, true);
}

void MoverViewExtension::EndMove() {
  auto* view = dynamic_cast<KQCellElementView*>(View);
  if (view) view->RemovePersistantAnimation(ElementAnimationOptions::Cascade, true);
}

bool ParallelDirectionViewExtension::Supports(const CellElement& element) const {
  return element.GetExtension<ParallelDirectionalExtension>();
}

bool ParallelDirectionViewExtension::ApplyAttributes(const CellElementPtr& element, bool) {
  const auto* extension = element->GetExtension<ParallelDirectionalExtension>();
  if (!extension || !View->ActiveDisplayAdapter) return false;
  const bool isTurned = extension->Direction && !As<LineClearPowerup>(element.get());
  Transform* display = View->ActiveDisplayAdapter->GetTransform();
  // Turns further from the rotation the display already has: 90 on top of 90 gives 180.
  if (display && isTurned) display->SetLocalRotation(display->LocalRotation() + extension->Direction->Angle);
  return true;
}

bool MultiCellViewExtension::Supports(const CellElement& element) const {
  return element.GetExtension<MultiCellExtension>();
}

void MultiCellViewExtension::RespondToReposition() {
  const auto* cells = View->LastElement ? View->LastElement->GetExtension<MultiCellExtension>() : nullptr;
  Transform* display = View->ActiveDisplayAdapter ? View->ActiveDisplayAdapter->GetTransform() : nullptr;
  if (!cells || !display) return;
  const float half = Accessor->GetLengthOfCell() * 0.5f;
  const Point size = cells->GetSize();
  // Relative to the cell, so that repeated calls don't add up.
  const Vec3 cell = View->ParentPosition;
  // The middle of n cells lies n - 1 half cells from the middle of the first: 2 by 1 cells of
  // length 1 shift by 0.5 and 0, and a single cell doesn't shift.
  display->SetPosition({cell.X + static_cast<float>(size.X - 1) * half,
                        cell.Y + static_cast<float>(size.Y - 1) * half, cell.Z});
}
