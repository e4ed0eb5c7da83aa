/*
 * Carries out a match in two stages: each element may react first, then hits are queued for the
 * matched cells and for the cells around them. All hits of one match share one list of hitting
 * elements and refer back to this event. The elements may grow before the event is handled, when
 * overlapping shapes are merged into it.
 */
#include "level/match3/matching/MatchEvent.h"

#include <algorithm>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/hits/HitEvent.h"

// `OriginalElements` copies the member, not the moved-from parameter. This relies on `Elements`
// being declared first, since members are initialised in order of declaration.
MatchEvent::MatchEvent(Tags elements) : Elements(std::move(elements)), OriginalElements(Elements) {
  AppendId("match");
}

void MatchEvent::HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {
  auto hittingElements = std::make_shared<std::vector<CellElementPtr>>();
  std::vector<Cell*> matchedCells;
  for (const auto& tag : Elements) {
    CellElement& element = *tag->Element;
    hittingElements->push_back(element.shared_from_this());
    // The cell is noted before the element reacts, so it still gets its hit if the reaction takes
    // the element out of it.
    if (element.ParentCell) matchedCells.push_back(element.ParentCell);
    if (element.CanReactToMechanicEvent(*this, accessor, sequence)) {
      element.ReactToMechanicEvent(shared_from_this(), accessor, sequence);
    }
  }

  auto& events = *accessor.GetCommunicator<EventCommunicator>();
  const std::shared_ptr<BoardEvent> self = shared_from_this();
  const auto sendHits = [&](const std::vector<Cell*>& cells, HitType type) {
    for (Cell* cell : cells) {
      auto hit = std::make_shared<HitEvent>(self);
      hit->HitType = type;
      hit->CreationReferenceId = UniquePackageContainerId;
      hit->Cell = cell;
      hit->HitByElements = hittingElements;
      events.AddEvent(std::move(hit));
    }
  };
  const std::vector<Cell*> adjacentCells =
      GetUniqueAdjacentNeighborsFromCells(matchedCells, *accessor.GetCommunicator<BoardCommunicator>());
  sendHits(matchedCells, HitType::Through);
  sendHits(adjacentCells, HitType::Adjacent);
}

std::string MatchEvent::GetOverallMatchableId() const {
  // The first identifier that isn't empty stands for the whole match.
  for (const auto& tag : Elements) {
    if (!tag->MatchIdentifier.empty()) return tag->MatchIdentifier;
  }
  return "";
}

void MatchEvent::AddAdditionalMatchablesToEvent(const Tags& matchables) {
  // `OriginalElements` is left alone, so it still holds only the tags the match was created with.
  Elements.insert(Elements.end(), matchables.begin(), matchables.end());
}

std::vector<Cell*> MatchEvent::GetUniqueAdjacentNeighborsFromCells(const std::vector<Cell*>& cells,
                                                                   const BoardCommunicator& board) {
  const ICellRelationships& relations = board.CellRelationships();
  const auto contains = [](const std::vector<Cell*>& list, Cell* cell) {
    return std::find(list.begin(), list.end(), cell) != list.end();
  };
  std::vector<Cell*> adjacent;
  for (const Cell* cell : cells) {
    // Such a cell contributes no neighbours of its own, but they can still be added through
    // another matched cell.
    if (cell->HasActiveTag<IgnoreAdjacentHitsTag>()) continue;
    for (const int direction : relations.GetAllMatchDirections()) {
      Cell* neighbor = relations.GetNeighborFromDirection(*cell, direction);
      // Matched cells are left out because they get a `Through` hit already. If the match
      // directions are the four sides, a row of three has eight adjacent cells: three above, three
      // below and one at each end.
      if (neighbor && !contains(cells, neighbor) && !contains(adjacent, neighbor))
        adjacent.push_back(neighbor);
    }
  }
  return adjacent;
}
