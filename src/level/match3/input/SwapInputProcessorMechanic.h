#pragma once

#include <memory>
#include <optional>

#include "framework/values/Point.h"
#include "level/engine/board/CellPosition.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"

class Cell;
class CellPositionInputEvent;
class ICellRelationships;
class SwapInputWorker;
class TouchableTag;

/// A piece is picked up or let go.
class SwapInputSelectionUpdate : public UpdatePackage {
 public:
  KIND(SwapInputSelectionUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  bool IsSelection = false;
  /// 0 when there is no piece.
  int ElementId = 0;
};

/// How a drag that stays within the selected cell names a neighbour.
struct ClosestCellConfiguration {
  /// The shortest drag that counts, in half cells.
  double DistanceThreshold = 0.4;
  /// How far the direction may lie off an axis.
  double PlacementThreshold = 0.5;
};

/// Turns the player's touches into swaps: a finger put on a piece selects it, and the drag towards or onto a
/// neighbour swaps the two. One touch event an `Act`.
class SwapInputProcessorMechanic : public LevelMechanic {
 public:
  KIND(SwapInputProcessorMechanic, LevelMechanic)
  SwapInputProcessorMechanic();
  bool Act() override;
  /// Forgets the selection and every touch that waits.
  void Clean() override;

  virtual SwapInputWorker& GetInputWorker() const;
  virtual void EvaluateEvent(const CellPositionInputEvent& event);
  virtual void Select(TouchableTag* nextTouchable, Cell* nextCell, Point point);
  virtual void AttemptSwap(TouchableTag* firstTouchable, Cell& nextCell);
  virtual void Release(TouchableTag* firstTouchable);
  virtual Cell* GetCellFromEvent(const CellPositionInputEvent* event) const;
  virtual void DoSuccessfulSwap(Cell& fromCell, Cell& toCell);
  virtual void DoFailedSwap(Cell& fromCell, Cell& toCell);
  virtual bool PredictSwapWithStartingCells(Cell& initial, Cell& swap) const;
  virtual Cell* CalculateClosestCell(Cell* touchedCell, Point placementOfTouchInCell,
                                     const ICellRelationships& board, double distanceThreshold,
                                     double placementThreshold) const;
  /// None when the direction lies between the thresholds.
  virtual std::optional<CellPosition> ConvertDirectionToPositionOffset(Point direction, double threshold,
                                                                       const ICellRelationships& board) const;

  std::shared_ptr<CellPositionInputEvent> GetNextInputEvent();
  void ClearEvents();
  /// The rest of the touch is ignored.
  void ForcePlayerToRetry();

  /// Without it only touches that land on a neighbour swap.
  std::optional<ClosestCellConfiguration> OptionalClosestCell;
  /// The selected cell, if any.
  Cell* InitialCell = nullptr;
  /// Where in it the finger was put down.
  Point InitialPoint;

 private:
  ICellRelationships& GetBoard() const;
  void SendSelection(bool isSelection, const TouchableTag* touchable);
};
