/*
 * Clears whole lines for line clear powerups and their combinations. The launch reads the axis and
 * colour from the line clear in the combination, adds the crossing axis, and passes both to
 * ActivateLineClear. That method collects all the cells first, then sends the launch, and only
 * then hits the cells, so changes caused by the hits can't alter the lines. LineClearPowerup uses
 * the same method for its single line.
 */
#include "level/rules/powerups/LineClearEffect.h"

#include <algorithm>

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/DirectionalExtension.h"
#include "level/rules/powerups/LineClearPowerup.h"

void LineClearEffect::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                     LevelCommunicationAccessor& comm) {
  const auto* combo = As<ComboSwapEvent>(launchInfo.OriginEvent.get());
  if (!combo) return;
  Powerup* controlling = combo->ControllingPowerup.get();
  Powerup* secondary = combo->SecondaryPowerup.get();
  // If both powerups are line clears, the controlling one supplies the axis and the colour.
  const Powerup* line = As<LineClearPowerup>(controlling) ? controlling : As<LineClearPowerup>(secondary);
  if (!line) return;
  const auto& direction = line->GetExtension<ParallelDirectionalExtension>()->Direction;
  if (!direction) return;
  EffectReport report(launchInfo, *seq, comm, controlling, secondary);
  ActivateLineClear(report, *controlling, GetDirectionsOfEffect(report.Board.Layout(), *direction),
                    NumberOfLinesToClear, GetColor(line));
}

void LineClearEffect::ActivateLineClear(EffectReport& report, CellElement& activator,
                                        const std::vector<int>& directions, int numberOfLines,
                                        const std::string& color) {
  const BoardLayout& board = report.Board.Layout();
  const CellPosition launch = report.LaunchCell().GetPosition();
  // Serves as both the list of hits and the check for duplicates. The launch cell stays at index
  // 0, which the hit loop below relies on.
  std::vector<Cell*> reached = {&report.LaunchCell()};
  auto package = std::make_shared<LineClearEffectPackage>();
  package->MatchableTag = color;
  for (const CellPosition start : GetLocationOfLinesToClear(board, launch, directions, numberOfLines)) {
    for (const int direction : directions) {
      const size_t before = reached.size();
      CellPosition position = start;
      // The loop steps before it looks, so a line doesn't add its own starting cell. It ends when
      // the position leaves the grid; a position on the grid without a cell is skipped.
      do {
        position = board.Neighbor(position, direction);
        Cell* cell = board.GetCellForPosition(position);
        if (cell && std::ranges::find(reached, cell) == reached.end()) reached.push_back(cell);
      } while (board.Grid->HasPosition(position));
      // A line that reaches nothing new isn't shown. With three lines and four directions, the
      // start to the right of the launch cell adds nothing when going right, because the first row
      // already covered those cells. Well inside a large board this leaves 4 line effects from the
      // launch cell and 2 from each of the 4 neighbours, 12 in all.
      if (reached.size() == before) continue;
      package->LineEffects.push_back({start, reached.back()->GetPosition(), direction});
    }
  }

  report.SendLaunch(std::move(package));
  // The activator must be owned by a shared_ptr. This copy also keeps it alive if a hit removes it
  // from the board.
  const CellElementPtr hitBy = activator.shared_from_this();
  report.Hit(report.LaunchCell(), hitBy, report.LaunchId());
  for (size_t i = 1; i < reached.size(); ++i)
    report.Hit(*reached[i], hitBy, report.SendCell(*reached[i], color));
}

std::vector<CellPosition> LineClearEffect::GetLocationOfLinesToClear(const ICellRelationships& board,
                                                                     CellPosition launch,
                                                                     const std::vector<int>& directions,
                                                                     int numberOfLines) {
  std::vector<CellPosition> starts = {launch};
  // One line gives depth 0 and only the launch position. Three lines give depth 1, which with four
  // directions makes 5 starts. The division rounds down, so 4 lines give the same result as 3.
  for (int depth = 1; depth <= (numberOfLines - 1) / 2; ++depth) {
    for (const int direction : directions) {
      starts.push_back(board.GetNeighboringPositionFromDirectionWithDepth(launch, direction, depth));
    }
  }
  return starts;
}

std::vector<int> LineClearEffect::GetDirectionsOfEffect(const ICellRelationships& board,
                                                        const ParallelDirectionSet& own) {
  std::vector<int> directions = {own.H, own.K};
  const auto& sets = board.GetParallelSectionedMatchDirections();
  // Searches from the back for a set that differs from the powerup's own. If there is none, only
  // the two directions of its own axis are returned.
  const auto crossing =
      std::find_if(sets.rbegin(), sets.rend(), [&](const auto& set) { return !(set == own); });
  if (crossing != sets.rend()) directions.insert(directions.end(), {crossing->H, crossing->K});
  return directions;
}
