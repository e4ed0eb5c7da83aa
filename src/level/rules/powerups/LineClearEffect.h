#pragma once

#include <string>
#include <vector>

#include "level/engine/board/BoardLayout.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/EffectReport.h"

/// A line clear combined with another one or with a double burst: row and column, or three of each.
class LineClearEffect : public ILaunchable {
 public:
  explicit LineClearEffect(int numberOfLines) : NumberOfLinesToClear(numberOfLines) {}
  void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                      LevelCommunicationAccessor& comm) override;

  /// Hits the launch cell and every cell from there on in the directions, each once, and so from the places
  /// beside when there are several lines. Holes don't stop a line.
  static void ActivateLineClear(EffectReport& report, CellElement& activator,
                                const std::vector<int>& directions, int numberOfLines,
                                const std::string& color);
  /// Some may lie off the board.
  static std::vector<CellPosition> GetLocationOfLinesToClear(const ICellRelationships& board,
                                                             CellPosition launch,
                                                             const std::vector<int>& directions,
                                                             int numberOfLines);
  /// The line's own axis, then the crossing one.
  static std::vector<int> GetDirectionsOfEffect(const ICellRelationships& board,
                                                const ParallelDirectionSet& own);

  int NumberOfLinesToClear;
};
