/*
 * Passes a swap on to the touched piece, which decides whether and how it reacts.
 */
#include "level/match3/input/SwapEvent.h"

#include "level/engine/board/CellElement.h"

void SwapEvent::HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {
  if (!TouchedElement) return;
  CellElement& touched = *TouchedElement->Element;
  if (touched.CanReactToMechanicEvent(*this, accessor, sequence)) {
    touched.ReactToMechanicEvent(shared_from_this(), accessor, sequence);
  }
}

// Uses the second piece, since a powerup comes first: swapped with a coloured piece, it gets that
// piece's identifier.
std::string SwapEvent::GetRelevantMatchIdentifier() const {
  const auto* tag = SecondaryElement ? SecondaryElement->Element->GetTag<MatchableTag>() : nullptr;
  return tag ? tag->MatchIdentifier : "";
}
