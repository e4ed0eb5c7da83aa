/*
 * Turns a given list of cells into at most one match. The path is checked first if the options ask
 * for it; then the active tags of its cells are collected, and optionally a flood fill adds
 * connected cells of the same colour. The minimum size is applied last, so cells added by the fill
 * count towards it.
 */
#include "level/match3/matching/AdjacencyMatchModule.h"

#include <algorithm>

#include "level/engine/board/Cell.h"

namespace {

// A cell without an active tag has the same colour as nothing, not even another such cell.
bool HaveSameColor(const Cell& one, const Cell& two) {
  const auto* first = one.GetActiveTag<MatchableTag>();
  const auto* second = two.GetActiveTag<MatchableTag>();
  return first && second && first->MatchIdentifier == second->MatchIdentifier;
}

bool IsValidPath(const ICellRelationships& board, const std::vector<Cell*>& path, bool requiresAllTouchable) {
  for (size_t i = 0; i < path.size(); ++i) {
    if (requiresAllTouchable && !path[i]->HasActiveTag<TouchableTag>()) return false;
    // The first cell has no predecessor, so a path of one cell passes once the touch check is
    // done.
    if (i == 0) continue;
    const std::vector<int>& directions = board.GetAllDirections();
    const bool areNeighbors = std::any_of(directions.begin(), directions.end(), [&](int direction) {
      return board.GetNeighborFromDirection(*path[i - 1], direction) == path[i];
    });
    if (!areNeighbors || !HaveSameColor(*path[i - 1], *path[i])) return false;
  }
  return true;
}

}  // namespace

std::vector<std::shared_ptr<MatchEvent>> AdjacencyMatchModule::SearchForMatches(
    const ICellRelationships& board, SearchOptions& options) {
  const auto* adjacency = dynamic_cast<const AdjacencySearchOptions*>(&options);
  const std::vector<Cell*>& path = options.SpecifiedCells;
  // Options of another type make the cast return null, which gives no match rather than an error.
  if (!adjacency || path.empty()) return {};
  if (adjacency->RequiresValidationOfInput && !IsValidPath(board, path, adjacency->RequiresAllTouchable))
    return {};

  MatchEvent::Tags tags;
  for (const Cell* cell : path) {
    if (auto* tag = cell->GetActiveTag<MatchableTag>()) tags.push_back(Share(tag));
  }
  if (adjacency->AllowsAdjacentMatchablesOutsideOfInitialInput) {
    std::vector<Cell*> reached = path;
    // `reached` grows during the loop, so added cells are expanded in their turn until no new
    // neighbour is found. The index stays usable when the vector reallocates, which an iterator
    // would not.
    for (size_t i = 0; i < reached.size(); ++i) {
      const Cell& cell = *reached[i];
      for (const int direction : board.GetAllDirections()) {
        Cell* neighbor = board.GetNeighborFromDirection(cell, direction);
        if (!neighbor || !HaveSameColor(cell, *neighbor)) continue;
        if (adjacency->RequiresAllTouchable && !neighbor->HasActiveTag<TouchableTag>()) continue;
        if (std::find(reached.begin(), reached.end(), neighbor) != reached.end()) continue;
        reached.push_back(neighbor);
        tags.push_back(Share(neighbor->GetActiveTag<MatchableTag>()));
      }
    }
  }
  // Tags are counted, not cells: an unvalidated path of three cells, one of them without a tag,
  // yields two tags and no match.
  if (adjacency->EnforceMinimumInMatch && tags.size() < MinimumInMatch) return {};

  auto match = std::make_shared<MatchEvent>(std::move(tags));
  match->CriticalCell = path.back();
  match->CreationId = std::to_string(match->Elements.size());
  return {match};
}
