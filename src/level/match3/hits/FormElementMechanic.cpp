/*
 * Takes formations from the front of the board's queue and places their elements in cells. An
 * element already on the main layer may take the new one in to wait, may block it, or may be
 * deleted to make room. A placed element is reported, scored and, if requested, hits its own cell.
 * Act returns false only when the queue is empty.
 */
#include "level/match3/hits/FormElementMechanic.h"

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/MatchThreeElement.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/hits/HitEvent.h"

FormElementMechanic::FormElementMechanic() {
  AddRequiredCommunicator<MatchThreeBoardCommunicator>();
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool FormElementMechanic::Act() {
  auto& queue = GetCommunicator<MatchThreeBoardCommunicator>()->FormationQueue;
  if (queue.empty()) return false;
  const std::shared_ptr<ElementFormation> formation = std::move(queue.front());
  queue.pop_front();

  Cell& cell = *formation->LocationToForm;
  if (auto* existing = As<MatchThreeElement>(cell.GetElementOnLayer<MainLayer>())) {
    // The existing element is asked first, so one that accepts the new element survives even when
    // destruction is allowed.
    const bool isWaiting = existing->AddElementWaitingForFormation(formation->Element);
    if (isWaiting || !formation->AllowDestructionOfExistingElement) {
      // Clearing both fields makes SendForm report a package without element or location, since
      // nothing was placed in the cell.
      formation->Element = nullptr;
      formation->LocationToForm = nullptr;
      formation->SendForm(*AssociatedSequence);
      return true;
    }
    // Holds the removed element so that its id can still be read for the deletion package.
    const CellElementPtr removed = cell.RemoveElement(existing);
    SendPackage(std::make_shared<ItemDeleteUpdatePackage>(removed->UniqueId),
                formation->ParentContainerUniqueId);
  }

  cell.AddElement(formation->Element);
  const std::string packageId = formation->SendForm(*AssociatedSequence);
  GetCommunicator<ScoreCommunicator>()->WriteModule().AddScore(formation, packageId, this, GetCommunication(),
                                                               AssociatedSequence);
  if (formation->IsHitOnFormation) {
    // The new element counts as the cause of the hit. With no origin event passed, SendHitEvents
    // creates one.
    HitEvent::SendThroughHitEvent(*GetCommunicator<EventCommunicator>(), &cell, formation->Element, nullptr,
                                  packageId);
  }
  return true;
}
