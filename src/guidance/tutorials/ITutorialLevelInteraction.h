#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"

class CellContainer;
class ILevelSessionAccessor;
class MidGameBoosterView;

/// A part of the level that a tutorial takes over and gives back.
class ITutorialInteraction {
 public:
  virtual ~ITutorialInteraction() = default;
  /// A step has ended: the player may touch everything again.
  virtual void DoneForTutorial() = 0;
  /// A step begins: nothing reacts until the step allows it.
  virtual void ReadyForTutorial() = 0;
  /// The tutorial has ended.
  virtual void CleanUpTutorial() = 0;
};

/// What a tutorial may ask of the running level.
class ITutorialLevelInteraction : public ITutorialInteraction {
 public:
  using Action = std::function<void()>;
  using Positions = std::vector<PositionProfile>;

  /// The next booster costs nothing.
  virtual void SetUpForMidGameBoosterTutorial() = 0;
  virtual bool DoesAllowBoosterMoves() const = 0;
  /// Null for an unknown id.
  virtual MidGameBoosterView* GetBoosterView(const std::string& id) const = 0;
  virtual void DisplayShowcaseOnBooster(const std::string& id, float sizeFactor) = 0;
  virtual void DisplayShowcaseOnAllBoosters() = 0;
  /// Null outside the board.
  virtual std::shared_ptr<CellContainer> GetCellContainer(PositionProfile position) const = 0;
  /// Once, at the next swap that works or booster that is used. Null waits no longer.
  virtual void WaitForMove(Action action) = 0;
  virtual void SetAllBoardPositionsToAllowInteraction(bool isAllowed) = 0;
  /// All of them or, when one can't be touched, none.
  virtual bool AllowBoardPositionsToBeSelectable(const Positions& positions) = 0;
  virtual void DisableHints(bool isDisabled) = 0;
  virtual Positions GetPositionsForElementSets(const std::vector<std::string>& keys) const = 0;
  virtual float GetBoardCellSizeMultiplier() const = 0;
  /// Null before the session has started.
  virtual ILevelSessionAccessor* GetLevelSessionAccessor() const = 0;

  // For the manager of the tutorials.
  /// A tutorial is about to use the level.
  virtual void Attach() = 0;
  /// Once, when the level tells that package. Replaces an earlier wait.
  virtual void WaitOnUpdatePackageType(const std::string& className, Action action) = 0;
};
