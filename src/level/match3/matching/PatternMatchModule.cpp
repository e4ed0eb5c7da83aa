/*
 * Finds shapes of one colour by testing all placements of all patterns around a start cell at
 * once, with one bit for each placement. `Prepare` numbers the placements and builds tables from
 * them. A search copies the board into a grid, then walks outwards from the start cells, counting
 * the matching cells of each placement and striking out impossible ones. Placements whose count
 * reaches their size become builds, which `AssignBuilds` turns into events, earliest tier first.
 * The state of a walk lives in members, so searches can't be nested.
 */
#include "level/match3/matching/PatternMatchModule.h"

#include <algorithm>
#include <bit>
#include <tuple>

#include "level/engine/board/Cell.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/elements/MatchThreeElement.h"

namespace {

constexpr size_t BitsPerWord = 64;

void Put(std::vector<uint64_t>& words, size_t firstWord, size_t bit) {
  // Bit 70, for example, is bit 6 of the second word.
  words[firstWord + bit / BitsPerWord] |= uint64_t{1} << bit % BitsPerWord;
}

/// Stores an attempt's number in bit planes of `words` words each: plane i holds bit i of the numbers of all
/// attempts.
void PutNumber(std::vector<uint64_t>& numbers, size_t words, size_t attempt, size_t number) {
  // The number 5 is binary 101, so the attempt's bit is set in planes 0 and 2.
  for (size_t bit = 0; number >> bit; ++bit) {
    if (number >> bit & 1) Put(numbers, bit * words, attempt);
  }
}

/// Returns a hash of the colour, which is never 0.
uint8_t MarkOf(const std::string& color) {
  // Setting the lowest bit keeps 0 free for places that have no colour or are done. "red" gives
  // 114 + 5 * 101 + 11 * 3 = 652, which is 140 in eight bits and becomes 141.
  return static_cast<uint8_t>(color[0] + 5 * color[color.size() / 2] + 11 * color.size()) | 1;
}

/// Compares the first letters first, since most colours differ there.
bool AreEqual(const std::string& color, const std::string& other) {
  return color[0] == other[0] && color == other;
}

}  // namespace

void PatternMatchModule::AddPattern(std::unique_ptr<PatternGroup> group) {
  // The order of adding is the priority: shapes of an earlier group claim their cells first.
  _tiers.push_back(std::move(group));
  _isPrepared = false;
}

std::vector<std::shared_ptr<MatchEvent>> PatternMatchModule::SearchForMatches(const ICellRelationships& board,
                                                                              SearchOptions& options) {
  // The tables come from the first board and are reused until a pattern is added, so later boards
  // need the same directions and geometry.
  if (!_isPrepared) Prepare(board);
  _board = &board;
  _options = &options;
  _builds.clear();

  std::vector<Cell*> shuffled;
  const std::vector<Cell*>* starts = &board.GetAllCells();
  if (options.LookAtOnlySpecifiedCells()) {
    // This reorders the caller's own list, whereas the board's list is copied before it is
    // shuffled.
    if (options.RandomizeCellsBeforeSearch) LevelSessionRandomManager::Shuffle(options.SpecifiedCells);
    starts = &options.SpecifiedCells;
  } else if (options.RandomizeCellsBeforeSearch) {
    shuffled = *starts;
    LevelSessionRandomManager::Shuffle(shuffled);
    starts = &shuffled;
  }
  ReadBoard();

  for (const Cell* cell : *starts) {
    const int start = PlaceIndex(cell->GetPosition());
    Place& place = Look(start);
    // If no shape can match here, a walk is only needed in one-off mode.
    if (place.Tag && (options.ShouldOutputAllOneOffFailedMatches || MayMatch(start))) {
      // A new number makes the visit marks of earlier walks outdated without clearing the grid.
      ++_walk;
      _color = &place.Tag->MatchIdentifier;
      _alive = _all;
      std::fill(_found.begin(), _found.end(), 0);
      _joined.clear();
      _joinedAttempts.clear();
      Walk(start, OffsetIndex({0, 0}));
      CollectBuilds();
      // The check comes after all builds of this start are collected, so several overlapping
      // shapes through one cell can still be returned.
      if (options.ExitOnFirstMatchDiscovery && !_builds.empty()) break;
      if (options.ShouldOutputAllOneOffFailedMatches) CollectOneOffs(cell->GetPosition());
    }
    // Attempts place each point of each pattern on the start, so the shapes through this cell have
    // been tried. Leaving it out of later walks keeps a line of three from being found again from
    // its second and third cell.
    place.IsDone = true;
    // The quick check has to ignore finished cells too, and no coloured cell has the mark 0.
    _marks[static_cast<size_t>(start)] = 0;
  }
  return AssignBuilds();
}

void PatternMatchModule::Prepare(const ICellRelationships& board) {
  _attempts.clear();
  _tierOfAttempt.clear();
  size_t largest = 0;
  int farthest = 0;
  for (size_t tier = 0; tier < _tiers.size(); ++tier) {
    for (const PatternAttempt& attempt : _tiers[tier]->GenerateMatchAttempts()) {
      // An attempt's index in this list is also its bit number in all the tables below.
      _attempts.push_back(attempt);
      _tierOfAttempt.push_back(tier);
      largest = std::max(largest, attempt.ReferencePattern->Points.size());
      for (const CellPosition point : attempt.ReferencePattern->Points) {
        const CellPosition offset = point - attempt.OriginInPattern;
        farthest = std::max({farthest, std::abs(offset.A), std::abs(offset.B)});
      }
    }
  }

  _steps.clear();
  int longestStep = 0;
  const CellPosition origin = board.MakePosition(0, 0);
  for (const int direction : board.GetAllMatchDirections()) {
    const CellPosition step = board.GetNeighboringPositionFromDirection(origin, direction) - origin;
    longestStep = std::max({longestStep, std::abs(step.A), std::abs(step.B)});
    _steps.push_back({step, 0, 0});
  }
  // A search goes at most one step beyond the cells that a pattern can cover.
  _reach = farthest + longestStep;
  // Stored as a difference of indices, so that a walk moves on with a single addition.
  for (Step& step : _steps) step.Offset = OffsetIndex(step.Position) - OffsetIndex({0, 0});

  // Rounded up: 70 attempts need two words.
  _words = (_attempts.size() + BitsPerWord - 1) / BitsPerWord;
  const auto side = static_cast<size_t>(2 * _reach + 1);
  _covering.assign(side * side * _words, 0);
  _all.assign(_words, 0);
  // Enough planes to count up to the largest shape: 5 points need 3 bits. A place joins at most
  // once in a walk, so no count exceeds the size of its pattern.
  const auto numberBits = static_cast<size_t>(std::bit_width(largest));
  _sizes.assign(numberBits * _words, 0);
  _sizesLessOne.assign(numberBits * _words, 0);
  _found.assign(numberBits * _words, 0);
  _criteria.clear();
  for (size_t attempt = 0; attempt < _attempts.size(); ++attempt) {
    const auto& [pattern, attemptOrigin] = _attempts[attempt];
    Put(_all, 0, attempt);
    PutNumber(_sizes, _words, attempt, pattern->Points.size());
    PutNumber(_sizesLessOne, _words, attempt, pattern->Points.size() - 1);
    for (const CellPosition point : pattern->Points) {
      Put(_covering, static_cast<size_t>(OffsetIndex(point - attemptOrigin)) * _words, attempt);
    }
    if (const auto allows = pattern->ReferenceGroup->OptionalDoesPatternAllowCriteria) {
      // Attempts with the same function share one entry, so it is called at most once for each
      // candidate cell.
      auto use = std::find_if(_criteria.begin(), _criteria.end(),
                              [&](auto& known) { return known.Allows == allows; });
      if (use == _criteria.end()) use = _criteria.insert(use, {allows, Attempts(_words, 0)});
      Put(use->Users, 0, attempt);
    }
  }
  PrepareSmallestShapes();
  // The margin of the grid depends on `_reach`, so the old grid can't be kept.
  _places.clear();
  _rows = _columns = 0;
  _isPrepared = true;
}

// Reduces the attempts to the shapes that decide whether any match is possible. A shape that
// contains another can be dropped, because wherever it fits, the smaller one fits too. With lines
// of three and five along the same axes, only the lines of three remain.
void PatternMatchModule::PrepareSmallestShapes() {
  std::vector<Shape> shapes;
  for (const auto& [pattern, origin] : _attempts) {
    Shape& shape = shapes.emplace_back();
    shape.HasCriteria = pattern->ReferenceGroup->OptionalDoesPatternAllowCriteria != nullptr;
    for (const CellPosition point : pattern->Points) {
      if (point != origin) shape.Offsets.push_back(point - origin);
    }
    std::ranges::sort(shape.Offsets, {}, [](CellPosition offset) {
      return std::tuple(std::abs(offset.A) + std::abs(offset.B), offset.A, offset.B);
    });
  }
  // Smaller shapes come first so that they can displace larger ones. Of two equal shapes the one
  // without criteria comes first and is kept, since it allows a definite answer.
  std::ranges::stable_sort(
      shapes, {}, [](const Shape& shape) { return std::pair(shape.Offsets.size(), shape.HasCriteria); });
  std::vector<Shape> smallest;
  for (const Shape& shape : shapes) {
    const bool containsAnother = std::ranges::any_of(smallest, [&](const Shape& other) {
      return std::ranges::all_of(other.Offsets, [&](CellPosition offset) {
        return std::ranges::find(shape.Offsets, offset) != shape.Offsets.end();
      });
    });
    if (!containsAnother) smallest.push_back(shape);
  }
  _smallestShapes.clear();
  for (Shape& shape : smallest) {
    // Shapes of a single cell don't count as matches.
    if (shape.Offsets.empty()) continue;
    // Shapes are grouped by their nearest offset, so one failed comparison rules out a whole
    // group. Along one axis, a line of three gives neighbour -1 with the rests {1} and {-2}, and
    // neighbour 1 with the rest {2}.
    const CellPosition neighbor = shape.Offsets.front();
    shape.Offsets.erase(shape.Offsets.begin());
    auto known = std::ranges::find(_smallestShapes, neighbor, &ShapesByNeighbor::Neighbor);
    if (known == _smallestShapes.end()) known = _smallestShapes.insert(known, {neighbor, {}});
    known->Rests.push_back(std::move(shape));
  }
}

void PatternMatchModule::MakeRoom(const std::vector<Cell*>& cells) {
  if (cells.empty()) return;
  CellPosition low = cells[0]->GetPosition();
  CellPosition high = low;
  for (const Cell* cell : cells) {
    const CellPosition position = cell->GetPosition();
    low = {std::min(low.A, position.A), std::min(low.B, position.B)};
    high = {std::max(high.A, position.A), std::max(high.B, position.B)};
  }
  // The margin lets walks and quick checks near the edge of the board index the grid without
  // testing its bounds.
  low = low - CellPosition{_reach, _reach};
  high = high + CellPosition{_reach, _reach};
  if (!_places.empty()) {
    const CellPosition highest = _lowest + CellPosition{_rows - 1, _columns - 1};
    if (low.A >= _lowest.A && low.B >= _lowest.B && high.A <= highest.A && high.B <= highest.B) return;
    // The grid only grows: the new area also covers the old one, so switching between two boards
    // doesn't rebuild it each time.
    low = {std::min(low.A, _lowest.A), std::min(low.B, _lowest.B)};
    high = {std::max(high.A, highest.A), std::max(high.B, highest.B)};
  }
  _lowest = low;
  _rows = high.A - low.A + 1;
  _columns = high.B - low.B + 1;
  _places.assign(static_cast<size_t>(_rows) * static_cast<size_t>(_columns), Place());
  // A step to another row depends on the number of columns, so it has to be recomputed with each
  // new grid.
  for (Step& step : _steps) step.Place = step.Position.A * _columns + step.Position.B;
}

void PatternMatchModule::ReadBoard() {
  const std::vector<Cell*>& cells = _board->GetAllCells();
  if (!std::ranges::all_of(cells, [&](const Cell* cell) { return HasRoomFor(cell->GetPosition()); }))
    MakeRoom(cells);
  ++_search;
  _marks.assign(_places.size(), 0);
  for (Cell* cell : cells) {
    const auto place = static_cast<size_t>(PlaceIndex(cell->GetPosition()));
    auto* tag = cell->GetActiveTag<MatchableTag>();
    // This also clears the done flag, the visit mark and the match left from an earlier search.
    _places[place] = {.Search = _search, .Cell = cell, .Tag = tag};
    if (tag) _marks[place] = MarkOf(tag->MatchIdentifier);
  }
}

template <class HasColor>
MatchModule::Outlook PatternMatchModule::LookForShape(HasColor hasColor) const {
  Outlook outlook = Outlook::Nothing;
  for (const ShapesByNeighbor& shapes : _smallestShapes) {
    if (!hasColor(shapes.Neighbor)) continue;
    for (const Shape& rest : shapes.Rests) {
      if (!std::ranges::all_of(rest.Offsets, hasColor)) continue;
      // A shape without criteria settles the answer. Criteria aren't evaluated here, so a shape
      // that has them only makes it unsure, and the loop goes on looking for a definite one.
      if (!rest.HasCriteria) return Outlook::Match;
      outlook = Outlook::Unsure;
    }
  }
  return outlook;
}

// Compares marks instead of colours. Two colours may share a mark, which costs a needless walk,
// but equal colours have equal marks, so no match is missed.
bool PatternMatchModule::MayMatch(int start) {
  const uint8_t* marks = &_marks[static_cast<size_t>(start)];
  return LookForShape([mark = *marks, marks, columns = _columns](CellPosition offset) {
           return marks[offset.A * columns + offset.B] == mark;
         }) != Outlook::Nothing;
}

// Checks both elements at their new places without changing the board or needing an earlier
// search. Both must be in a cell. In a row A A B A, swapping the last two puts A next to the first
// two, which fits a line of three.
MatchModule::Outlook PatternMatchModule::ForeseeSwap(const ICellRelationships& board, const CellElement& one,
                                                     const CellElement& other) {
  if (!_isPrepared) Prepare(board);
  const auto* tagOfOne = one.GetTag<MatchableTag>();
  const auto* tagOfOther = other.GetTag<MatchableTag>();
  const auto foresee = [&](const MatchableTag* moved, const Cell* from, const MatchableTag* replaced,
                           const Cell* to) {
    if (!moved) return Outlook::Nothing;
    return LookForShape([&](CellPosition offset) {
      const Cell* cell = board.GetCellForPosition(to->GetPosition() + offset);
      if (!cell) return false;
      // After the swap, the cell that the moved element left holds the other element, so that tag
      // is compared instead.
      const auto* tag = cell == from ? replaced : cell->GetActiveTag<MatchableTag>();
      return tag && AreEqual(tag->MatchIdentifier, moved->MatchIdentifier);
    });
  };
  // Taking the maximum relies on the order of the enum: `Nothing`, `Unsure`, `Match`. One element
  // that matches is enough.
  const Outlook outlook = std::max(foresee(tagOfOne, one.ParentCell, tagOfOther, other.ParentCell),
                                   foresee(tagOfOther, other.ParentCell, tagOfOne, one.ParentCell));
  // The check above ignores elements in the two swapped cells that block matches. If there are any, a
  // predicted match is unsure.
  const bool isShielded = one.ParentCell->IsBlockingTagForElement<MatchableTag>(other) ||
                          other.ParentCell->IsBlockingTagForElement<MatchableTag>(one);
  return isShielded ? std::min(outlook, Outlook::Unsure) : outlook;
}

// Goes depth first through the cells that `TryToJoin` accepts. The start isn't counted at first;
// it joins when the walk steps back onto it from a neighbour.
void PatternMatchModule::Walk(int place, int offset) {
  for (const Step& step : _steps) {
    const int nextPlace = place + step.Place;
    const int nextOffset = offset + step.Offset;
    Place& next = Look(nextPlace);
    if (next.IsDone || next.Walk == _walk) continue;
    // Marked before the test, so each place is judged once in a walk, even if it is rejected. That
    // verdict stays right, because attempts are only ever removed from `_alive`.
    next.Walk = _walk;
    if (TryToJoin(next, nextPlace, nextOffset)) Walk(nextPlace, nextOffset);
  }
}

// Counts the cell for the attempts that cover it and returns whether the walk may continue from
// there.
bool PatternMatchModule::TryToJoin(const Place& candidate, int place, int offset) {
  const Word* covering = &_covering[static_cast<size_t>(offset) * _words];
  Word concerned = 0;
  for (size_t word = 0; word < _words; ++word) concerned |= covering[word] & _alive[word];
  // No remaining attempt covers this offset, so the walk stops here. This also keeps it within the
  // margin of the grid.
  if (!concerned) return false;

  // Searches for almost complete shapes continue past cells that don't match, but not past positions without
  // a cell.
  const bool isMissFinal = !candidate.Cell || !_options->ShouldOutputAllOneOffFailedMatches;
  if (!candidate.Tag || !AreEqual(candidate.Tag->MatchIdentifier, *_color)) {
    if (isMissFinal) {
      // An attempt that needs this position can't be completed any more, so later cells no longer
      // count for it.
      for (size_t word = 0; word < _words; ++word) _alive[word] &= ~covering[word];
    }
    return !isMissFinal;
  }

  const size_t firstJoining = _joinedAttempts.size();
  // Each joined place gets a row of `_words` words, at the same index as in `_joined`.
  // `CollectBuilds` and `CollectOneOffs` use it to tell which attempts the place belongs to.
  for (size_t word = 0; word < _words; ++word) _joinedAttempts.push_back(covering[word] & _alive[word]);
  Word* joining = &_joinedAttempts[firstJoining];
  for (const CriteriaUse& use : _criteria) {
    Word users = 0;
    for (size_t word = 0; word < _words; ++word) users |= joining[word] & use.Users[word];
    // A cell that the criteria refuse is only taken from the attempts that use them; other
    // attempts may still count it.
    if (!users || use.Allows(*candidate.Cell)) continue;
    for (size_t word = 0; word < _words; ++word) {
      if (isMissFinal) _alive[word] &= ~(joining[word] & use.Users[word]);
      joining[word] &= ~use.Users[word];
    }
  }
  Word joined = 0;
  for (size_t word = 0; word < _words; ++word) {
    joined |= joining[word];
    // Adds 1 to the counters of up to 64 attempts at once, carrying from plane to plane. A count
    // of 3 has planes 0 and 1 set; the carry clears both and sets plane 2, which makes 4.
    Word carry = joining[word];
    for (size_t bit = word; carry; bit += _words) {
      const Word overflow = _found[bit] & carry;
      _found[bit] ^= carry;
      carry = overflow;
    }
  }
  // Added even if the criteria left no attempt, so that the indices still agree with the rows of
  // `_joinedAttempts`.
  _joined.push_back(place);
  return joined || !isMissFinal;
}

/// Attempts of this word whose count in `_found` equals their count in `numbers`.
PatternMatchModule::Word PatternMatchModule::FindAttempts(const Attempts& numbers, size_t word) const {
  // Starting from `_all` leaves out the unused bits of the last word, whose counts of zero mean
  // nothing.
  Word matching = _all[word];
  for (size_t i = word; i < numbers.size(); i += _words) matching &= ~(_found[i] ^ numbers[i]);
  return matching;
}

template <class AttemptsOf, class Callback>
void PatternMatchModule::ForEach(AttemptsOf attemptsOf, Callback callback) const {
  for (size_t word = 0; word < _words; ++word) {
    // `rest & (rest - 1)` removes the lowest set bit, so 1100 in binary calls back for 2 and then
    // for 3.
    for (Word rest = attemptsOf(word); rest; rest &= rest - 1) {
      callback(word * BitsPerWord + static_cast<size_t>(std::countr_zero(rest)));
    }
  }
}

void PatternMatchModule::CollectBuilds() {
  // Each place joins once at most, so a count equal to the number of points means that the whole
  // pattern is covered.
  const auto complete = [&](size_t word) { return FindAttempts(_sizes, word) & _alive[word]; };
  ForEach(complete, [&](size_t attempt) {
    Build& build = _builds.emplace_back(Build{_tierOfAttempt[attempt], {}});
    build.Places.reserve(_attempts[attempt].ReferencePattern->Points.size());
    for (size_t i = 0; i < _joined.size(); ++i) {
      if (_joinedAttempts[i * _words + attempt / BitsPerWord] >> attempt % BitsPerWord & 1) {
        build.Places.push_back(_joined[i]);
      }
    }
  });
}

// Reports the one point that is missing from each attempt that is a single cell short. In a row A
// x A the walk passes over x, two of three cells join, and the position of x is listed with the
// colour of A.
void PatternMatchModule::CollectOneOffs(CellPosition start) {
  const auto oneOff = [&](size_t word) { return FindAttempts(_sizesLessOne, word); };
  ForEach(oneOff, [&](size_t attempt) {
    const auto& [pattern, origin] = _attempts[attempt];
    for (const CellPosition point : pattern->Points) {
      const CellPosition position = start + (point - origin);
      bool isFound = false;
      for (size_t i = 0; i < _joined.size() && !isFound; ++i) {
        isFound = _joined[i] == PlaceIndex(position) &&
                  (_joinedAttempts[i * _words + attempt / BitsPerWord] >> attempt % BitsPerWord & 1);
      }
      if (isFound) continue;
      _options->PositionsToCompleteOneOffFailedMatchesWithMatchId[position].push_back(*_color);
      return;
    }
  });
}

std::vector<std::shared_ptr<MatchEvent>> PatternMatchModule::AssignBuilds() {
  std::vector<std::shared_ptr<MatchEvent>> matches;
  if (_builds.empty()) return matches;
  // The stable sort keeps builds of the same tier in the order in which they were found.
  std::stable_sort(_builds.begin(), _builds.end(),
                   [](const Build& a, const Build& b) { return a.Tier < b.Tier; });
  for (const Build& build : _builds) {
    MatchEvent* owner = nullptr;
    MatchEvent::Tags tags;
    Cell* criticalCell = nullptr;
    const CellElement* criticalElement = nullptr;
    int newestTick = 0;
    for (const int index : build.Places) {
      const Place& place = _places[static_cast<size_t>(index)];
      // The cell already belongs to a match, so this build is merged into it. A line of three that
      // crosses a finished line of five in one cell adds its two other cells and creates no second
      // match.
      if (place.Match) {
        owner = place.Match;
        continue;
      }
      tags.push_back(Share(place.Tag));
      const auto* element = As<MatchThreeElement>(place.Tag->Element);
      const int tick = element ? element->MovementTick : -1;
      // The element that moved last wins, and on a tie the first one found. Elements of other
      // classes count as -1, so they are chosen only if no `MatchThreeElement` with a tick of 0 or
      // more is present.
      if (!criticalElement || tick > newestTick) {
        criticalElement = place.Tag->Element;
        criticalCell = place.Cell;
        newestTick = tick;
      }
    }
    if (owner) {
      owner->AddAdditionalMatchablesToEvent(tags);
    } else {
      auto match = std::make_shared<MatchEvent>(std::move(tags));
      match->CreationId = _tiers[build.Tier]->TypeId;
      match->CriticalCell = criticalCell;
      // Without an owner all places were free, so a critical element was found. If its last
      // position has no cell, the direction stays 0.
      if (const Cell* last = _board->GetCellForPosition(criticalElement->LastPosition)) {
        match->CriticalDirection = _board->GetDirectionOfNeighbor(*last, *criticalCell);
      }
      // The plain pointer stays valid because `matches` holds the event, even when the vector
      // grows.
      owner = match.get();
      matches.push_back(std::move(match));
    }
    for (const int index : build.Places) {
      Place& place = _places[static_cast<size_t>(index)];
      // Places that were taken keep their first match, even if this build was merged into another
      // one.
      if (!place.Match) place.Match = owner;
    }
  }
  return matches;
}
