#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "level/match3/input/SwapInputProcessorMechanic.h"

/// Processes swaps. Tutorials can restrict the touchable cells.
class KQSwapInputProcessorMechanic : public SwapInputProcessorMechanic {
 public:
  KIND(KQSwapInputProcessorMechanic, SwapInputProcessorMechanic)
  /// New plays start without restrictions.
  KQSwapInputProcessorMechanic() { EnforceAllowedPositions({}, false, nullptr); }
  bool Act() override;
  Cell* GetCellFromEvent(const CellPositionInputEvent* event) const override;

  /// Restricts the touchable cells of the current play; an empty list allows all cells. Can be called on any
  /// thread. needsInvalidation: the session checks the cells once in its next step, and calls onInvalidation
  /// on its thread if they aren't the two cells of a valid swap.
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
