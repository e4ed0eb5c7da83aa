#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"

class CellContainer;
class ILevelSessionAccessor;
class MidGameBoosterView;

/// Start and end of tutorial steps, for the level.
class ITutorialInteraction {
 public:
  virtual ~ITutorialInteraction() = default;
  /// A step has ended: enables the board, the hints and the pause button again.
  virtual void DoneForTutorial() = 0;
  /// A step starts: disables the board, the hints and the pause button. The step can then enable single
  /// cells.
  virtual void ReadyForTutorial() = 0;
  /// The tutorial has ended.
  virtual void CleanUpTutorial() = 0;
};

/// Interface of the running level for tutorials.
class ITutorialLevelInteraction : public ITutorialInteraction {
 public:
  using Action = std::function<void()>;
  using Positions = std::vector<PositionProfile>;

  /// Makes the next booster free and disables the hints.
  virtual void SetUpForMidGameBoosterTutorial() = 0;
  virtual bool DoesAllowBoosterMoves() const = 0;
  /// Returns null for an unknown id.
  virtual MidGameBoosterView* GetBoosterView(const std::string& id) const = 0;
  virtual void DisplayShowcaseOnBooster(const std::string& id, float sizeFactor) = 0;
  virtual void DisplayShowcaseOnAllBoosters() = 0;
  /// Returns null outside the board.
  virtual std::shared_ptr<CellContainer> GetCellContainer(PositionProfile position) const = 0;
  /// Runs the action once, at the next valid swap or booster. Null cancels the wait.
  virtual void WaitForMove(Action action) = 0;
  virtual void SetAllBoardPositionsToAllowInteraction(bool isAllowed) = 0;
  /// Returns false and allows none of them if any position can't be touched.
  virtual bool AllowBoardPositionsToBeSelectable(const Positions& positions) = 0;
  virtual void DisableHints(bool isDisabled) = 0;
  virtual Positions GetPositionsForElementSets(const std::vector<std::string>& keys) const = 0;
  virtual float GetBoardCellSizeMultiplier() const = 0;
  /// Returns null until the level's session has been created.
  virtual ILevelSessionAccessor* GetLevelSessionAccessor() const = 0;

  // Called by `TutorialViewManager` before a tutorial uses the level.
  virtual void Attach() = 0;
  /// Runs the action once, when the level sends this package. Replaces an earlier wait.
  virtual void WaitOnUpdatePackageType(const std::string& className, Action action) = 0;
};
