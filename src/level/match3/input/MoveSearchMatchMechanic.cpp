/*
 * Turns matches on the board into events. One mechanic searches only around the cells of this
 * turn's swaps; the other searches the whole board and returns whether it found anything, so a
 * loop can run it again after each fall. Both go through `QueueMatches`, which continues the combo
 * numbering kept in `MatchCommunicator`.
 */
#include "level/match3/input/MoveSearchMatchMechanic.h"

#include <stdexcept>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/input/SwapEvent.h"
#include "level/match3/matching/MatchCommunicator.h"

namespace {

/// In 15,000 plays with only three colours, the longest cascade took 154 searches; in shipped levels, 18.
constexpr int MaxMatchingSearches = 500;

void Require(LevelMechanic& mechanic) {
  mechanic.AddRequiredCommunicator<MatchCommunicator>();
  mechanic.AddRequiredCommunicator<EventCommunicator>();
  mechanic.AddRequiredCommunicator<BoardCommunicator>();
}

bool QueueMatches(const LevelMechanic& mechanic, SearchOptions& options) {
  auto& matches = *mechanic.GetCommunicator<MatchCommunicator>();
  auto& events = *mechanic.GetCommunicator<EventCommunicator>();
  const auto found =
      matches.SearchForMatches(mechanic.GetCommunicator<BoardCommunicator>()->CellRelationships(), options);
  for (const auto& match : found) {
    // The counter is raised before it is read: after combo 3, two new matches get 4 and 5. Nothing
    // here resets it.
    match->MatchComboNumber = ++matches.MatchComboNumber;
    events.AddEvent(match);
  }
  return !found.empty();
}

}  // namespace

MoveSearchMatchMechanic::MoveSearchMatchMechanic() {
  Require(*this);
}

bool MoveSearchMatchMechanic::Act() {
  // Iterates over a copy, because `QueueMatches` adds events during the loop.
  const auto events = GetCommunicator<EventCommunicator>()->AllEvents;
  for (const auto& event : events) {
    const auto* swap = As<SwapEvent>(event.get());
    if (!swap || !swap->GeneratesMatches()) continue;
    SearchOptions options;
    for (const auto& tag : {swap->TouchedElement, swap->SecondaryElement}) {
      // A tag can be null, and a piece without a parent cell is no longer on the board.
      if (tag && tag->Element->ParentCell) options.SpecifiedCells.push_back(tag->Element->ParentCell);
    }
    // Without cells the whole board would be searched.
    if (options.LookAtOnlySpecifiedCells()) QueueMatches(*this, options);
  }
  return false;
}

AutoSearchMatchMechanic::AutoSearchMatchMechanic() {
  Require(*this);
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool AutoSearchMatchMechanic::Act() {
  // After 500 successful searches in a row, the next call ends here without searching. The counter
  // keeps its value, so later calls end here too.
  if (_matchingSearches == MaxMatchingSearches) {
    if (GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted()) return false;
    throw std::runtime_error("the pieces never stop matching: the level has to generate more colours");
  }
  SearchOptions options;
  const bool hasMatches = QueueMatches(*this, options);
  _matchingSearches = hasMatches ? _matchingSearches + 1 : 0;
  return hasMatches;
}
