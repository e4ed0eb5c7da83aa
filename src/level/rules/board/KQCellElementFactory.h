#pragma once

#include <string>
#include <vector>

#include "level/engine/board/BoardElementFactory.h"
#include "level/engine/board/ParallelDirectionSet.h"
#include "level/match3/board/MatchThreeBoardFactory.h"

class KQSessionSetup;

/// All colours, in the game's order.
const std::vector<std::string>& GetAllPossibleMatchColors();

/// Registers the cell elements that are available for a session setup.
class KQCellElementFactory : public MatchThreeCellElementFactory {
 public:
  KIND(KQCellElementFactory, MatchThreeCellElementFactory)
  /// Without a setup, elements are registered regardless of the mode.
  explicit KQCellElementFactory(const KQSessionSetup* setup = nullptr,
                                const std::vector<std::string>& matchColors = GetAllPossibleMatchColors());

  /// Rotation of the picture for this direction, in degrees.
  static int GetSpecialAngleOfString(const std::string& name);
  /// Directions in which conveyors carry elements across a cell. The suffix "-cc" marks the reverse
  /// direction.
  static std::vector<ParallelDirectionSet> MakeCarryingDirections();
};

/// Registers the available board elements.
class KQBoardElementFactory : public BoardElementFactory {
 public:
  explicit KQBoardElementFactory(const KQSessionSetup* setup = nullptr);
};
