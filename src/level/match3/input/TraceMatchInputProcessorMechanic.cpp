/*
 * Turns touch events into a path of cells and, when the path ends, into match events. Act takes
 * one event from the queue, and EvaluateEvent uses it to start, extend, shorten or finish
 * InProgressTrace. SearchAlong decides whether the path is a match, with or without the minimum
 * length. FinishTrace then either queues the matches and ends the input, or makes the player start
 * again. The validation worker uses the same kind of search to find a possible path from a single
 * cell.
 */
#include "level/match3/input/TraceMatchInputProcessorMechanic.h"

#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/matching/AdjacencyMatchModule.h"

TraceUpdatePackage::TraceUpdatePackage(const std::vector<Cell*>& cells) {
  for (const Cell* cell : cells) CurrentCellsTraced.push_back(cell->GetPosition());
}

void TraceUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("CurrentCellsTraced", CurrentCellsTraced);
  fields("IsCompleted", IsCompleted);
}

TraceMatchInputProcessorMechanic::TraceMatchInputProcessorMechanic() {
  AddRequiredCommunicator<CellPositionInputCommunicator>();
  AddRequiredCommunicator<MatchCommunicator>();
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<EventCommunicator>();
}

bool TraceMatchInputProcessorMechanic::Act() {
  const auto event = GetNextInputEvent();
  if (event) EvaluateEvent(*event);
  return event != nullptr;
}

void TraceMatchInputProcessorMechanic::EvaluateEvent(const CellPositionInputEvent& event) {
  std::vector<Cell*>& trace = InProgressTrace;
  Cell* cell =
      GetCommunicator<BoardCommunicator>()->CellRelationships().GetCellForPosition(event.CellPosition);
  const bool isUsable = cell && cell->HasActiveTag<TouchableTag>() && cell->HasActiveTag<MatchableTag>();
  if (trace.empty()) {
    if (!isUsable) return;
    trace.push_back(cell);
  } else if (isUsable && trace.size() > 1 && cell == trace[trace.size() - 2]) {
    // With a path A, B, C, an event on B leaves A, B. The size check keeps the index size - 2 from
    // going below zero on a path of one cell.
    trace.pop_back();
  } else if (!isUsable || std::ranges::find(trace, cell) != trace.end()) {
    // Events on a cell that is already in the path, such as its last one, change nothing here
    // unless they end the touch. Returning also keeps the package below from following the final
    // one.
    if (event.TouchState == TouchState::End) FinishTrace();
    return;
  } else {
    std::vector<Cell*> extended = trace;
    extended.push_back(cell);
    // The minimum is off, since a path has to grow through lengths that are still too short. If
    // the cell doesn't fit, the path stays as it is and is sent again.
    if (!SearchAlong(extended, false).empty()) trace = std::move(extended);
  }
  SendPackage(std::make_shared<TraceUpdatePackage>(trace));
}

std::vector<std::shared_ptr<MatchEvent>> TraceMatchInputProcessorMechanic::SearchAlong(
    const std::vector<Cell*>& cells, bool enforceMinimum) {
  AdjacencySearchOptions options;
  options.RequiresValidationOfInput = true;
  options.RequiresAllTouchable = true;
  options.EnforceMinimumInMatch = enforceMinimum;
  options.SpecifiedCells = cells;
  return GetCommunicator<MatchCommunicator>()->SearchForMatches(
      GetCommunicator<BoardCommunicator>()->CellRelationships(), options);
}

void TraceMatchInputProcessorMechanic::FinishTrace() {
  // The search needs the path, so it runs before Clean. The package is built after Clean and so
  // has no cells.
  const auto matches = SearchAlong(InProgressTrace, true);
  Clean();
  auto package = std::make_shared<TraceUpdatePackage>(InProgressTrace);
  package->IsCompleted = !matches.empty();
  SendPackage(std::move(package));
  if (matches.empty()) {
    ForcePlayerToRetry();
    return;
  }
  for (const auto& match : matches) GetCommunicator<EventCommunicator>()->AddEvent(match);
  ForcePlayerInputEnded();
}

std::shared_ptr<CellPositionInputEvent> TraceMatchInputProcessorMechanic::GetNextInputEvent() {
  return GetCommunicator<CellPositionInputCommunicator>()->DequeueNextEvent();
}

void TraceMatchInputProcessorMechanic::ForcePlayerToRetry() {
  // Without this, the next event of the same touch could start a new path, because EvaluateEvent
  // accepts any usable cell as a start, whatever the touch state.
  for (const auto& receiver : GetAllInputRecievers()) receiver->RequiresInitialBeganStateToBeSeen = true;
}

std::string TraceMatchInputProcessorMechanic::GetCurrentDesiredMatchId() const {
  // Goes back from the newest cell, past pieces without an identifier: for "red" followed by "",
  // the result is "red".
  for (auto cell = InProgressTrace.rbegin(); cell != InProgressTrace.rend(); ++cell) {
    const auto* matchable = (*cell)->GetActiveTag<MatchableTag>();
    if (matchable && !matchable->MatchIdentifier.empty()) return matchable->MatchIdentifier;
  }
  return "";
}

std::vector<Cell*> TraceLevelValidationWorker::SearchForOneRandomValidTraceMove() {
  const ICellRelationships& board = GetCommunicator<BoardCommunicator>()->CellRelationships();
  std::vector<Cell*> cells = board.GetAllCells();
  LevelSessionRandomManager::Shuffle(cells);
  for (Cell* cell : cells) {
    AdjacencySearchOptions options;
    // Lets the match grow from the one given cell to its neighbours.
    options.AllowsAdjacentMatchablesOutsideOfInitialInput = true;
    options.RequiresValidationOfInput = true;
    options.RequiresAllTouchable = true;
    options.SpecifiedCells = {cell};
    const auto matches = GetCommunicator<MatchCommunicator>()->SearchForMatches(board, options);
    if (matches.empty()) continue;
    std::vector<Cell*> move;
    for (const auto& tag : matches.front()->Elements) move.push_back(tag->Element->ParentCell);
    return move;
  }
  return {};
}
