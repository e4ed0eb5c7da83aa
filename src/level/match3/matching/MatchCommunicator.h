#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/ICellRelationships.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/match3/matching/MatchEvent.h"

/// What a search for matches looks at. Made fresh for each search.
struct SearchOptions {
  virtual ~SearchOptions() = default;
  bool LookAtOnlySpecifiedCells() const { return !SpecifiedCells.empty(); }

  /// When not empty, only matches with one of these cells count.
  std::vector<Cell*> SpecifiedCells;
  bool ExitOnFirstMatchDiscovery = false;
  bool RandomizeCellsBeforeSearch = false;
  /// Also tells where one more element of a colour would complete a shape.
  bool ShouldOutputAllOneOffFailedMatches = false;
  OrderedMap<CellPosition, std::vector<std::string>> PositionsToCompleteOneOffFailedMatchesWithMatchId;
};

/// One way of finding matches. Serves one search at a time.
class MatchModule {
 public:
  virtual ~MatchModule() = default;
  virtual std::vector<std::shared_ptr<MatchEvent>> SearchForMatches(const ICellRelationships& board,
                                                                    SearchOptions& options) = 0;
  /// What a quick look tells of two pieces that would change places: whether one of them would match.
  enum class Outlook { Nothing, Unsure, Match };
  virtual Outlook ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                              const CellElement& other) {
    return Outlook::Unsure;
  }
};

/// The session's way of finding matches, and how many a turn has made so far.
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
