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

/// A piece is selected or released.
class SwapInputSelectionUpdate : public UpdatePackage {
 public:
  KIND(SwapInputSelectionUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  bool IsSelection = false;
  /// 0 if there is no piece.
  int ElementId = 0;
};

/// Thresholds for drags that stay within the selected cell.
struct ClosestCellConfiguration {
  /// Minimum length of a drag, in half cells.
  double DistanceThreshold = 0.4;
  /// Tolerance when each component of the drag's unit direction is rounded to -1, 0 or 1.
  double PlacementThreshold = 0.5;
};

/// Converts touches into swaps: touching a piece selects it, and dragging it to or towards a neighbour swaps
/// both if that is a valid move. Handles one touch event per `Act`.
class SwapInputProcessorMechanic : public LevelMechanic {
 public:
  KIND(SwapInputProcessorMechanic, LevelMechanic)
  SwapInputProcessorMechanic();
  bool Act() override;
  /// Clears the selection and all queued touches.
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
  /// Returns the offset of the neighbouring cell in this direction, or nothing if a component isn't within
  /// the threshold of -1, 0 or 1.
  virtual std::optional<CellPosition> ConvertDirectionToPositionOffset(Point direction, double threshold,
                                                                       const ICellRelationships& board) const;

  std::shared_ptr<CellPositionInputEvent> GetNextInputEvent();
  void ClearEvents();
  /// Ignores the rest of the touch.
  void ForcePlayerToRetry();

  /// If not set, only touches that reach a neighbouring cell cause swaps.
  std::optional<ClosestCellConfiguration> OptionalClosestCell;
  /// The selected cell, or null.
  Cell* InitialCell = nullptr;
  /// Position of the first touch within the cell.
  Point InitialPoint;

 private:
  ICellRelationships& GetBoard() const;
  void SendSelection(bool isSelection, const TouchableTag* touchable);
};
