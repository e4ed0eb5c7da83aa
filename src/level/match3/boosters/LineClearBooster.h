/*
 * Declares boosters that hit either a line of cells or a single cell, with launch packages that
 * carry the starting position. One Use and one list of directions serve the line boosters: the
 * horizontal and vertical classes supply just their own constructor, factory method and package
 * type. Both kinds of line package carry the same fields, so the kind of the package is what tells
 * a horizontal launch from a vertical one.
 */
#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/CellPosition.h"
#include "level/match3/boosters/Booster.h"

// Holds the data of the whole package family. The subclasses add no fields and inherit Describe,
// so a field added to one of them needs a Describe override there.
class BoosterLaunchPackage : public UpdatePackage {
 public:
  KIND(BoosterLaunchPackage, UpdatePackage)
  void Describe(Fields& fields) override;

  PositionProfile StartingPosition;
};

class LineBoosterLaunchPackage : public BoosterLaunchPackage {
 public:
  KIND(LineBoosterLaunchPackage, BoosterLaunchPackage)
};

class HorizontalLineBoosterLaunchPackage : public LineBoosterLaunchPackage {
 public:
  KIND(HorizontalLineBoosterLaunchPackage, LineBoosterLaunchPackage)
};

class VerticalLineBoosterLaunchPackage : public LineBoosterLaunchPackage {
 public:
  KIND(VerticalLineBoosterLaunchPackage, LineBoosterLaunchPackage)
};

class TilePopBoosterLaunchPackage : public BoosterLaunchPackage {
 public:
  KIND(TilePopBoosterLaunchPackage, BoosterLaunchPackage)
};

/// Hits all cells from the target to the edges. Subclasses define the directions.
class LineClearBooster : public Booster {
 public:
  KIND(LineClearBooster, Booster)
  LineClearBooster();
  // Has to be overridden in each subclass. Otherwise Make on a horizontal booster would return a
  // plain LineClearBooster, with the wrong constructor and package.
  std::shared_ptr<Booster> Make() const override { return std::make_shared<LineClearBooster>(); }
  bool Use(Time activationTime, const MidGameBoosterActivationInformation* input,
           LevelCommunicationAccessor& comm, LevelWorkerAccessor& work, LevelSequence* sequence,
           const std::string& referenceId) override;
  // Overrides keep this exact return type, because shared_ptr has no covariant returns. The
  // narrower package is converted on return and can then be told apart by its kind.
  virtual std::shared_ptr<LineBoosterLaunchPackage> MakePackage() const {
    return std::make_shared<LineBoosterLaunchPackage>();
  }

  /// Direction codes of the board. If empty, the booster has no effect.
  std::vector<int> DirectionsToIterate;
};

class HorizontalLineClearBooster : public LineClearBooster {
 public:
  KIND(HorizontalLineClearBooster, LineClearBooster)
  HorizontalLineClearBooster();
  std::shared_ptr<Booster> Make() const override { return std::make_shared<HorizontalLineClearBooster>(); }
  std::shared_ptr<LineBoosterLaunchPackage> MakePackage() const override {
    return std::make_shared<HorizontalLineBoosterLaunchPackage>();
  }
};

class VerticalLineClearBooster : public LineClearBooster {
 public:
  KIND(VerticalLineClearBooster, LineClearBooster)
  VerticalLineClearBooster();
  std::shared_ptr<Booster> Make() const override { return std::make_shared<VerticalLineClearBooster>(); }
  std::shared_ptr<LineBoosterLaunchPackage> MakePackage() const override {
    return std::make_shared<VerticalLineBoosterLaunchPackage>();
  }
};

/// Hits a single cell.
class TilePopBooster : public Booster {
 public:
  KIND(TilePopBooster, Booster)
  TilePopBooster();
  std::shared_ptr<Booster> Make() const override { return std::make_shared<TilePopBooster>(); }
  bool Use(Time activationTime, const MidGameBoosterActivationInformation* input,
           LevelCommunicationAccessor& comm, LevelWorkerAccessor& work, LevelSequence* sequence,
           const std::string& referenceId) override;
};
