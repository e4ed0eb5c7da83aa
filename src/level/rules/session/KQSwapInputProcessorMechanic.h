#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "level/match3/input/SwapInputProcessorMechanic.h"

/// The swaps of this game. A tutorial may restrict the cells that the player can touch.
class KQSwapInputProcessorMechanic : public SwapInputProcessorMechanic {
 public:
  KIND(KQSwapInputProcessorMechanic, SwapInputProcessorMechanic)
  /// A new play starts without restrictions.
  KQSwapInputProcessorMechanic() { EnforceAllowedPositions({}, false, nullptr); }
  bool Act() override;
  Cell* GetCellFromEvent(const CellPositionInputEvent* event) const override;

  /// From any thread; holds for the play under way. No positions: the player may touch every cell. With
  /// `needsInvalidation` the positions must be the two cells of a valid swap; when they are not, the action
  /// runs on the session's thread.
  static void EnforceAllowedPositions(std::vector<CellPosition> allowed, bool needsInvalidation,
                                      std::function<void()> onInvalidation);

 private:
  struct Enforcement {
    std::vector<CellPosition> AllowedPositions;
    std::function<void()> InvalidationAction;
    bool HasBeenValidated = true;
  };

  bool IsPossibleSwap(const std::vector<CellPosition>& positions) const;

  static std::mutex _lock;
  static Enforcement _enforcement;
};
