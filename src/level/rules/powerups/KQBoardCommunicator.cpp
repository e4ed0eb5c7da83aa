/*
 * Decides which piece, if any, flies to the stage when an element is cleared. FillDelivery first
 * fills in the plain case, then overrides it for matched pieces, coloured powerups and pieces used
 * in a formation. The lists of delivered matches and powerups carry the decision from one clear to
 * the next, so the result depends on the order of the clears. Clean empties these lists but keeps
 * the two formation settings.
 */
#include "level/rules/powerups/KQBoardCommunicator.h"

#include <algorithm>

#include "level/match3/elements/Tile.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/EffectReport.h"

namespace {

/// Returns false if the item is already in the list.
template <class T>
bool AddOnce(std::vector<std::shared_ptr<const T>>& list, const std::shared_ptr<const T>& item) {
  // Pointers are compared, not contents, so two separate matches of the same colour each count as
  // new.
  if (std::ranges::find(list, item) != list.end()) return false;
  list.push_back(item);
  return true;
}

/// Removes the unique id, so that the view doesn't treat the flying piece as the one on the board.
std::shared_ptr<CellElementProfile> ExportWithoutId(const CellElement& element) {
  auto profile = element.ExportProfile();
  profile->SetUniqueId(-1);
  return profile;
}

}  // namespace

void KQBoardCommunicator::Clean() {
  MatchThreeBoardCommunicator::Clean();
  ElementsUsedInMatchFormations.clear();
  MatchesDelivered.clear();
  PowerupsDelivered.clear();
  DidQueueDispense = false;
}

// Walks up the chain of origin events to the nearest match, starting with the clear's own origin.
// Finding one isn't enough: a piece that was cleared by a powerup which a match set off leads back
// to that match without having been part of it. The id check returns null for such a piece.
std::shared_ptr<MatchEvent> KQBoardCommunicator::GetMatchEventFromClear(const ElementClear& clear) const {
  std::shared_ptr<BoardEvent> event = clear.OriginEvent;
  while (event && !As<MatchEvent>(event.get())) event = event->OriginEvent;
  if (!event) return nullptr;
  auto match = std::static_pointer_cast<MatchEvent>(event);
  const int id = clear.PreviousCellElement->UniqueId;
  const bool isMatched =
      std::ranges::any_of(match->Elements, [id](const auto& tag) { return tag->Element->UniqueId == id; });
  return isMatched ? match : nullptr;
}

bool KQBoardCommunicator::UseElementInMatchFormation(const ElementClear& clear) {
  if (!UsesMatchFormations || !clear.IsARemoval || !As<Tile>(clear.PreviousCellElement.get())) return false;
  const auto match = GetMatchEventFromClear(clear);
  // An empty std::function throws when called, so it is tested before the pattern is passed to it.
  if (!match || !match->CriticalCell || !DoesMatchIdentifierResultInFormation ||
      !DoesMatchIdentifierResultInFormation(match->CreationId)) {
    return false;
  }
  ElementsUsedInMatchFormations.push_back(clear.PreviousCellElement->UniqueId);
  return true;
}

void KQBoardCommunicator::FillDelivery(ItemDeliveryUpdatePackage& delivery, const ElementClear& clear) {
  const CellElementPtr& cleared = clear.PreviousCellElement;
  delivery.ShouldRemoveFromBoard = clear.IsARemoval;
  delivery.DeliveredElement = cleared->ExportProfile();
  if (clear.AfterClearElement) delivery.ReplacementElement = clear.AfterClearElement->ExportProfile();
  delivery.ActivePosition = clear.Pos;
  delivery.IsALayerChange = true;

  const std::string color = GetColor(cleared.get());
  if (const std::shared_ptr<const BoardEvent> match = GetMatchEventFromClear(clear)) {
    // In a match of three, the first cleared piece gets a profile and the other two get null, so
    // they are still removed but send nothing.
    delivery.DeliveredElement = AddOnce(MatchesDelivered, match) ? ExportWithoutId(*cleared) : nullptr;
  } else if (As<Powerup>(cleared.get()) && !color.empty()) {
    delivery.DeliveredElement = nullptr;
    // A coloured powerup outside a match is represented by a plain tile of its colour. If the same
    // powerup is cleared again, DeliveredElement stays null.
    if (AddOnce<CellElement>(PowerupsDelivered, cleared)) {
      const auto tile = Layout().Make<Tile>();
      Repaint(*tile, color);
      delivery.DeliveredElement = ExportWithoutId(*tile);
    }
  }
  // This has to follow the assignment of ReplacementElement above, which would otherwise undo it.
  // It runs for each clear, including those that send no piece, because the call also records the
  // piece's id.
  if (UseElementInMatchFormation(clear)) delivery.ReplacementElement = nullptr;
}
