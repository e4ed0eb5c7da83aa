#pragma once

#include <string>
#include <vector>

#include "level/engine/board/BoardLayout.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/EffectReport.h"

/// Combination of a line clear with another one (a row and a column) or with a double burst (three of each).
class LineClearEffect : public ILaunchable {
 public:
  explicit LineClearEffect(int numberOfLines) : NumberOfLinesToClear(numberOfLines) {}
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  /// Hits each cell in the given directions once, including the launch cell. With several lines, also starts
  /// from the adjacent cells. Gaps don't stop a line.
  static void ActivateLineClear(EffectReport& report, CellElement& activator,
                                const std::vector<int>& directions, int numberOfLines,
                                const std::string& color);
  /// May contain positions outside the board.
  static std::vector<CellPosition> GetLocationOfLinesToClear(const ICellRelationships& board,
                                                             CellPosition launch,
                                                             const std::vector<int>& directions,
                                                             int numberOfLines);
  /// Both directions of the line clear's axis, then those of the perpendicular axis.
  static std::vector<int> GetDirectionsOfEffect(const ICellRelationships& board,
                                                const ParallelDirectionSet& own);

  int NumberOfLinesToClear;
};
