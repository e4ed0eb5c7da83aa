#pragma once

#include <string>
#include <vector>

#include "level/engine/board/BoardElementFactory.h"
#include "level/engine/board/ParallelDirectionSet.h"
#include "level/match3/board/MatchThreeBoardFactory.h"

class KQSessionSetup;

/// The colours that pieces match by, in the order in which the game lists them.
const std::vector<std::string>& GetAllPossibleMatchColors();

/// Which cell elements exist in the levels of one session setup.
class KQCellElementFactory : public MatchThreeCellElementFactory {
 public:
  KIND(KQCellElementFactory, MatchThreeCellElementFactory)
  /// Without a setup, the elements of every mode.
  explicit KQCellElementFactory(const KQSessionSetup* setup = nullptr,
                                const std::vector<std::string>& matchColors = GetAllPossibleMatchColors());

  /// How far the picture of such a direction is turned, in degrees.
  static int GetSpecialAngleOfString(const std::string& name);
  /// The ways along which things are carried over a cell, each there and back: "-cc" marks the way back.
  static std::vector<ParallelDirectionSet> MakeCarryingDirections();
};

/// Which board-wide elements exist there.
class KQBoardElementFactory : public BoardElementFactory {
 public:
  explicit KQBoardElementFactory(const KQSessionSetup* setup = nullptr);
};
