/*
 * Checks the game's match search against a slow reference search and against small boards with
 * known results. The first random test gives both searches the same boards and options and
 * compares their results as text, so cells, order, names and directions must all agree. The second
 * takes a forecast for a swap, carries the swap out, searches from the two cells and puts the
 * pieces back. The other tests use hand-written boards, whose last line of text is row 0.
 */
#include <gmock/gmock.h>

#include "framework/core/Random.h"
#include "level/TextBoard.h"
#include "level/match3/GameTiers.h"
#include "level/match3/matching/AdjacencyMatchModule.h"

namespace {

/// A match as text that can be compared and printed.
std::string Print(const MatchEvent& match) {
  // CriticalCell must be set, since it is dereferenced here.
  std::string text = match.CreationId + " at " + match.CriticalCell->GetPosition().ToString() + " from " +
                     std::to_string(match.CriticalDirection) + ":";
  // The elements keep the order in which the match holds them, so the same cells found in another
  // order give a different text.
  for (const auto& tag : match.Elements)
    text += " (" + tag->Element->ParentCell->GetPosition().ToString() + ")";
  return text;
}

std::vector<std::string> Print(const std::vector<std::shared_ptr<MatchEvent>>& matches) {
  std::vector<std::string> texts;
  for (const auto& match : matches) texts.push_back(Print(*match));
  return texts;
}

// Gives one text per position, such as "1, 0: R". A colour recorded twice is printed twice, so a
// comparison also notices duplicates.
std::vector<std::string> Print(const SearchOptions& options) {
  std::vector<std::string> texts;
  for (const auto& [position, colors] : options.PositionsToCompleteOneOffFailedMatchesWithMatchId) {
    std::string& text = texts.emplace_back(position.ToString() + ":");
    for (const std::string& color : colors) text += " " + color;
  }
  return texts;
}

/// Straightforward implementation of the search, in which every attempt stores its cells. Slow, but a
/// reference for the optimised search of the game.
class PlainSearch {
 public:
  // Keeps references to all three arguments, so they must outlive the search. The options are also
  // an output: CollectOneOffs writes into them.
  PlainSearch(const PatternMatchModule& module, const ICellRelationships& board, SearchOptions& options)
      : _board(board), _options(options), _module(module) {}

  // Takes the start cells in turn, gathers the complete builds by tier and lets Assign turn them
  // into matches. _start, _color, _visited and _attempts are set anew for each start with a tag;
  // Walk and Try work on them.
  std::vector<std::shared_ptr<MatchEvent>> Run() {
    const std::vector<Cell*> starts =
        _options.LookAtOnlySpecifiedCells() ? _options.SpecifiedCells : _board.GetAllCells();
    std::vector<std::vector<std::vector<CellPosition>>> builds(_module.MatchingPatternsByTier().size());
    bool hasBuild = false;
    std::vector<CellPosition> done;
    for (const Cell* start : starts) {
      const auto* tag = start->GetActiveTag<MatchableTag>();
      if (tag) {
        _start = start->GetPosition();
        _color = tag->MatchIdentifier;
        // Earlier starts count as visited, so a shape is found only from the first of its cells
        // that serves as a start. In RRR the first R completes the line; the second can't enter
        // the first and gathers two cells at most. A start that is listed twice is in this list
        // too, so its own cell isn't tried again and no attempt completes.
        _visited = done;
        MakeAttempts();
        // The start itself isn't marked as visited. It enters a build when the walk returns to it
        // from a neighbour, and so it has to pass the criteria like any other cell.
        Walk(_start);
        for (const Attempt& attempt : _attempts) {
          // The size has to be compared as well: an attempt whose cells were never reached hasn't
          // failed, but its build is too small.
          if (attempt.HasFailed || attempt.Build.size() != attempt.Shape->Points.size()) continue;
          std::vector<CellPosition>& build = builds[attempt.Tier].emplace_back();
          for (const auto& [offset, position] : attempt.Build) build.push_back(position);
          hasBuild = true;
        }
      }
      // Starts without a tag are recorded too, so this has to come before the check below.
      done.push_back(start->GetPosition());
      if (!tag) continue;
      // Stops only between starts, so all shapes completed from this start are kept. Its one-off
      // positions are not collected, as the loop ends first.
      if (_options.ExitOnFirstMatchDiscovery && hasBuild) break;
      if (_options.ShouldOutputAllOneOffFailedMatches) CollectOneOffs();
    }
    return Assign(builds);
  }

 private:
  // One way to lay a shape over the board, with the start cell at the point Origin. Build maps the
  // offset from the start to the position of the cell that fills it.
  struct Attempt {
    size_t Tier;
    const Pattern* Shape;
    CellPosition Origin;
    bool HasFailed = false;
    OrderedMap<CellPosition, CellPosition> Build;
  };

  // Makes one attempt per point of each pattern, because the start may be any part of the shape. A
  // line of three gives three attempts, with the start as its first, second or third cell.
  void MakeAttempts() {
    _attempts.clear();
    for (size_t tier = 0; tier < _module.MatchingPatternsByTier().size(); ++tier) {
      for (const auto& pattern : _module.MatchingPatternsByTier()[tier]->Patterns) {
        for (const CellPosition point : pattern->Points)
          _attempts.push_back({tier, pattern.get(), point, false, {}});
      }
    }
  }

  // Walks depth-first over the neighbours. A position is marked before it is tried, so it is tried
  // at most once per start. The walk continues only from positions that Try accepts, and these lie
  // within some shape, which keeps the recursion finite.
  void Walk(CellPosition from) {
    for (const int direction : _board.GetAllMatchDirections()) {
      const CellPosition next = _board.GetNeighboringPositionFromDirection(from, direction);
      if (std::find(_visited.begin(), _visited.end(), next) != _visited.end()) continue;
      _visited.push_back(next);
      if (Try(next)) Walk(next);
    }
  }

  // Offers a position to all open attempts and returns whether the walk should continue from it.
  // An attempt whose shape doesn't cover the position is left as it is. A cell that doesn't fit
  // ends the attempt unless one-off matches are wanted; a position without a cell ends it in both
  // modes.
  bool Try(CellPosition position) {
    const Cell* cell = _board.GetCellForPosition(position);
    const auto* tag = cell ? cell->GetActiveTag<MatchableTag>() : nullptr;
    bool hasSuccess = false;
    for (Attempt& attempt : _attempts) {
      const auto& points = attempt.Shape->Points;
      const CellPosition offset = position - _start;
      if (attempt.HasFailed) continue;
      // Origin plus offset is the point that this position would fill. With the points (0, 0), (0,
      // 1) and (0, 2), Origin (0, 1) and the start at (4, 4), the position (4, 5) has the offset
      // (0, 1) and fills (0, 2).
      if (std::find(points.begin(), points.end(), attempt.Origin + offset) == points.end()) continue;
      // Without a criterion, every cell is allowed.
      const auto allows = attempt.Shape->ReferenceGroup->OptionalDoesPatternAllowCriteria;
      if (tag && tag->MatchIdentifier == _color && (!allows || allows(*cell))) {
        attempt.Build.Add(offset, position);
        hasSuccess = true;
      } else if (!cell || !_options.ShouldOutputAllOneOffFailedMatches) {
        attempt.HasFailed = true;
      } else {
        // The walk has to get past a cell that doesn't fit. In RGR it crosses the G to reach the
        // second R, which leaves the middle as the one missing piece.
        hasSuccess = true;
      }
    }
    return hasSuccess;
  }

  // Handles attempts that lack exactly one cell. The first point without an entry in Build is then
  // the missing one, and its position on the board receives the colour of the start.
  void CollectOneOffs() {
    for (const Attempt& attempt : _attempts) {
      if (attempt.Build.size() + 1 != attempt.Shape->Points.size()) continue;
      for (const CellPosition point : attempt.Shape->Points) {
        if (attempt.Build.Contains(point - attempt.Origin)) continue;
        _options.PositionsToCompleteOneOffFailedMatchesWithMatchId[_start + (point - attempt.Origin)]
            .push_back(_color);
        break;
      }
    }
  }

  // Goes through the tiers by ascending index. A build on unclaimed cells creates a match named
  // after its tier; a build that touches a claimed cell only adds its unclaimed cells to that
  // match. In RRRR the line of four claims everything, so the two lines of three inside it add
  // nothing.
  std::vector<std::shared_ptr<MatchEvent>> Assign(
      const std::vector<std::vector<std::vector<CellPosition>>>& builds) {
    std::vector<std::shared_ptr<MatchEvent>> matches;
    OrderedMap<CellPosition, std::shared_ptr<MatchEvent>> owners;
    for (size_t tier = 0; tier < builds.size(); ++tier) {
      for (const auto& build : builds[tier]) {
        std::shared_ptr<MatchEvent> owner;
        MatchEvent::Tags tags;
        const MatchThreeElement* critical = nullptr;
        for (const CellPosition position : build) {
          if (const auto* known = owners.Find(position)) {
            // If the build touches several matches, the last one found receives the new cells.
            owner = *known;
            continue;
          }
          tags.push_back(Share(_board.GetCellForPosition(position)->GetActiveTag<MatchableTag>()));
          const auto* element = As<MatchThreeElement>(tags.back()->Element);
          // The piece that moved last is critical; among equal ticks the first in the build wins.
          // The result is used only for a new match, where no cell was skipped, so it isn't null
          // there.
          if (!critical || element->MovementTick > critical->MovementTick) critical = element;
        }
        if (owner) {
          owner->AddAdditionalMatchablesToEvent(tags);
        } else {
          owner = matches.emplace_back(std::make_shared<MatchEvent>(tags));
          owner->CreationId = _module.MatchingPatternsByTier()[tier]->TypeId;
          owner->CriticalCell = critical->ParentCell;
          // The direction leads from the former cell of the critical piece to its present one. It
          // keeps its default if there is no cell at the former position.
          if (const Cell* last = _board.GetCellForPosition(critical->LastPosition)) {
            owner->CriticalDirection = _board.GetDirectionOfNeighbor(*last, *critical->ParentCell);
          }
        }
        for (const CellPosition position : build) owners.Add(position, owner);
      }
    }
    return matches;
  }

  const ICellRelationships& _board;
  SearchOptions& _options;
  const PatternMatchModule& _module;
  std::vector<Attempt> _attempts;
  std::vector<CellPosition> _visited;
  CellPosition _start;
  std::string _color;
};

bool HasNothingBelow(const Cell& cell) {
  return !cell.HasElementOnLayer<UnderlayLayer>();
}

/// A random board with holes, shields, cells that the criteria exclude, and pieces that have moved.
TextBoard MakeRandomBoard(Random& random) {
  // The upper bound of NextInt is exclusive, so there are two to six colours and the index into
  // the six letters below stays in range.
  const int colors = random.NextInt(2, 7);
  std::vector<std::string> rows(static_cast<size_t>(random.NextInt(1, 10)));
  const int width = random.NextInt(1, 11);
  for (std::string& row : rows) {
    for (int column = 0; column < width; ++column) {
      const int chance = random.NextInt(0, 40);
      row += chance == 0 ? ' ' : chance == 1 ? '.' : chance == 2 ? '#' : "RGBYPO"[random.NextInt(0, colors)];
    }
  }
  TextBoard board(rows);
  const std::vector<Cell*>& cells = board.Board.CellRelationships().GetAllCells();
  for (Cell* cell : cells) {
    const CellPosition at = cell->GetPosition();
    if (random.NextInt(0, 25) == 0) board.Put(at.A, at.B, "element_cell_encase");
    if (random.NextInt(0, 12) == 0) board.Put(at.A, at.B, "element_cell_underlay-collectable");
    // Changes about half of the tiles. With only four different ticks, ties for the latest move
    // are common, and the former position may be the cell itself, a diagonal neighbour or off the
    // board.
    if (auto* tile = cell->GetElement<Tile>(); tile && random.NextInt(0, 2)) {
      tile->MovementTick = random.NextInt(0, 4);
      // Arguments in braces are evaluated from left to right, so the two draws have a fixed order
      // and a seed always gives the same board.
      tile->LastPosition = at + CellPosition{random.NextInt(-1, 2), random.NextInt(-1, 2)};
    }
  }
  return board;
}

TEST(PatternSearch, AgreesWithTheReferenceSearch) {
  Random random(7);
  size_t found = 0;
  for (int round = 0; round < 150; ++round) {
    const TextBoard board = MakeRandomBoard(random);
    const ICellRelationships& relations = board.Board.CellRelationships();
    const auto module = MakeGameTiers(relations, random.NextInt(0, 2) ? HasNothingBelow : nullptr);
    for (int search = 0; search < 6; ++search) {
      SearchOptions options;
      // Searches 0 to 2 use all cells and 3 to 5 a few chosen ones. Each group has a plain search,
      // one that stops early and one that reports one-off matches.
      options.ExitOnFirstMatchDiscovery = search % 3 == 1;
      options.ShouldOutputAllOneOffFailedMatches = search % 3 == 2;
      const std::vector<Cell*>& cells = relations.GetAllCells();
      // Picks one to four cells, possibly with repeats. A board made only of holes has no cell to
      // pick, so no index is drawn for it.
      for (int i = search < 3 || cells.empty() ? 0 : random.NextInt(1, 5); i > 0; --i) {
        options.SpecifiedCells.push_back(
            cells[static_cast<size_t>(random.NextInt(0, static_cast<int>(cells.size())))]);
      }
      // The copy is taken before either search runs, because each search writes its one-off
      // positions into its own options.
      SearchOptions plainOptions = options;
      const auto expected = Print(PlainSearch(*module, relations, plainOptions).Run());
      ASSERT_EQ(Print(module->SearchForMatches(relations, options)), expected)
          << testing::PrintToString(board.Rows());
      ASSERT_EQ(Print(options), Print(plainOptions)) << testing::PrintToString(board.Rows());
      found += expected.size();
    }
  }
  // Makes sure that the searches didn't agree merely by finding nothing.
  EXPECT_GT(found, 500u);
}

TEST(PatternSearch, ForeseesWhetherASwapMatches) {
  using Outlook = MatchModule::Outlook;
  Random random(11);
  std::map<Outlook, int> outlooks;
  for (int round = 0; round < 60; ++round) {
    const TextBoard board = MakeRandomBoard(random);
    const ICellRelationships& relations = board.Board.CellRelationships();
    const auto module = MakeGameTiers(relations, random.NextInt(0, 2) ? HasNothingBelow : nullptr);
    for (Cell* cell : relations.GetAllCells()) {
      Cell* beside = relations.GetNeighborFromDirection(*cell, relations.GetSearchDirections().front());
      Tile* one = cell->GetElement<Tile>();
      Tile* other = beside ? beside->GetElement<Tile>() : nullptr;
      if (!one || !other) continue;
      const Outlook outlook = module->ForeseeSwap(relations, *one, *other);
      // Exchanges the two tiles. A second call restores the board, which the following cells of
      // the loop rely on.
      const auto swap = [&] {
        const CellElementPtr piece = cell->RemoveElement<Tile>();
        cell->AddElement(beside->RemoveElement<Tile>());
        beside->AddElement(piece);
      };
      swap();
      SearchOptions options;
      // Only the two swapped cells are starts, so matches that the random board already has
      // elsewhere don't count.
      options.SpecifiedCells = {cell, beside};
      const bool matches = !module->SearchForMatches(relations, options).empty();
      swap();
      ++outlooks[outlook];
      if (outlook != Outlook::Unsure) {
        ASSERT_EQ(outlook == Outlook::Match, matches) << testing::PrintToString(board.Rows());
      }
    }
  }
  // Both definite answers must occur often, and Unsure, which is not checked above, must stay rare
  // enough for the test to mean something.
  EXPECT_GT(outlooks[Outlook::Match], 100);
  EXPECT_GT(outlooks[Outlook::Nothing], 100);
  EXPECT_LT(outlooks[Outlook::Unsure], 500);
}

TEST(PatternSearch, NamesMatchesAfterTheBestShape) {
  struct Case {
    std::vector<std::string> Rows;
    std::vector<std::string> Ids;
    // The number of elements in the first match, or 0 if none is expected.
    size_t FirstSize;
  };
  const Case cases[] = {
      {{"RRRRR", "GBRBG"}, {"pattern_foot"}, 6},
      {{"RRRRR", "GBGBG"}, {"pattern_line-5"}, 5},
      {{"RRRG", "GRBB", "BRGG"}, {"pattern_t"}, 5},
      {{"RGG", "RBB", "RRR"}, {"pattern_angle"}, 5},
      {{"RRB", "RRG", "RRB"}, {"pattern_rectangle"}, 6},
      {{"RRB", "RRG"}, {"pattern_square"}, 4},
      {{"RRRR"}, {"pattern_line-4"}, 4},
      {{"RRRBGGG"}, {"pattern_line-3", "pattern_line-3"}, 3},
      {{"RRBB", "BRRB"}, {}, 0},
  };
  for (const Case& test : cases) {
    const TextBoard board(test.Rows);
    const ICellRelationships& relations = board.Board.CellRelationships();
    SearchOptions options;
    const auto matches = MakeGameTiers(relations)->SearchForMatches(relations, options);
    std::vector<std::string> ids;
    for (const auto& match : matches) ids.push_back(match->CreationId);
    EXPECT_EQ(ids, test.Ids) << testing::PrintToString(test.Rows);
    EXPECT_EQ(matches.empty() ? 0 : matches[0]->Elements.size(), test.FirstSize);
  }
}

TEST(PatternSearch, TellsWhereOneMorePieceWouldMakeALine) {
  const TextBoard board({"BGYP", "GRRB", "YBPG"});
  const ICellRelationships& relations = board.Board.CellRelationships();
  PatternMatchModule lines;
  lines.AddPattern(std::make_unique<LinePatternGroup>(relations, 3));
  SearchOptions options;
  options.ShouldOutputAllOneOffFailedMatches = true;
  EXPECT_TRUE(lines.SearchForMatches(relations, options).empty());
  // Each position names R once although two pieces lie beside the gap, so the pair isn't reported
  // again from its second piece.
  EXPECT_THAT(Print(options), testing::UnorderedElementsAre("1, 0: R", "1, 3: R"));
}

TEST(TracedPaths, MatchWhenTheyHoldTogether) {
  const TextBoard board({"RRGR", "GRRB"});
  struct Case {
    std::vector<CellPosition> Path;
    bool TakesNeighbors;
    std::string Id;
  };
  // The last case starts from two cells and takes in all five R. The one at (1, 3) touches the
  // group only diagonally, through (0, 2). In these cases the id is the number of matched cells.
  const Case cases[] = {
      {{{1, 0}, {0, 1}, {0, 2}}, false, "3"},  // diagonals count
      {{{1, 0}, {0, 2}, {0, 1}}, false, ""},   // a gap
      {{{1, 0}, {0, 0}, {0, 1}}, false, ""},   // another colour
      {{{1, 0}, {1, 1}}, false, ""},           // too short
      {{{1, 0}, {1, 1}}, true, "5"},
  };
  for (const Case& test : cases) {
    AdjacencySearchOptions options;
    options.RequiresValidationOfInput = true;
    options.AllowsAdjacentMatchablesOutsideOfInitialInput = test.TakesNeighbors;
    for (const CellPosition at : test.Path) options.SpecifiedCells.push_back(&board.At(at.A, at.B));
    const auto matches = AdjacencyMatchModule().SearchForMatches(board.Board.CellRelationships(), options);
    EXPECT_EQ(matches.empty() ? "" : matches[0]->CreationId, test.Id);
  }
}

}  // namespace
