#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/ICellRelationships.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/match3/matching/MatchEvent.h"

/// Options of a search for matches. The search may change them.
struct SearchOptions {
  virtual ~SearchOptions() = default;
  bool LookAtOnlySpecifiedCells() const { return !SpecifiedCells.empty(); }

  /// If not empty, the search finds only matches that contain one of these cells. For `AdjacencyMatchModule`:
  /// the cells of the path to check, in order.
  std::vector<Cell*> SpecifiedCells;
  bool ExitOnFirstMatchDiscovery = false;
  bool RandomizeCellsBeforeSearch = false;
  /// Also reports positions where one more element of a colour would complete a shape.
  bool ShouldOutputAllOneOffFailedMatches = false;
  OrderedMap<CellPosition, std::vector<std::string>> PositionsToCompleteOneOffFailedMatchesWithMatchId;
};

/// An algorithm that finds matches. Not reentrant.
class MatchModule {
 public:
  virtual ~MatchModule() = default;
  virtual std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                                    SearchOptions& options) = 0;
  /// Result of a quick check whether a swap would create a match.
  enum class Outlook { Nothing, Unsure, Match };
  virtual Outlook ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                              const CellElement& other) {
    return Outlook::Unsure;
  }
};

/// The session's match algorithm, and the number of consecutive matches.
class MatchCommunicator : public LevelCommunicator {
 public:
  KIND(MatchCommunicator, LevelCommunicator)
  void AddMatchModule(std::shared_ptr<::MatchModule> module) { MatchModule = std::move(module); }
  std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                            SearchOptions& options) {
    return MatchModule->SearchForMatches(board, options);
  }
  ::MatchModule::Outlook ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                                     const CellElement& other) {
    return MatchModule->ForeseeSwap(board, one, other);
  }
  void ResetMatchCombo() { MatchComboNumber = 0; }

  int MatchComboNumber = 0;
  std::shared_ptr<::MatchModule> MatchModule;
};
