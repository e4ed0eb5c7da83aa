#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/CellPosition.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/matching/MatchCommunicator.h"

class Cell;
class CellPositionInputEvent;

/// Progress of the traced path. The last package of a path has no cells.
class TraceUpdatePackage : public UpdatePackage {
 public:
  KIND(TraceUpdatePackage, UpdatePackage)
  TraceUpdatePackage() = default;
  explicit TraceUpdatePackage(const std::vector<Cell*>& cells);
  void Describe(Fields& fields) override;

  std::vector<PositionProfile> CurrentCellsTraced;
  /// The path was a match.
  bool IsCompleted = false;
};

/// Input by tracing: drawing a path over at least three adjacent pieces of the same colour clears them when
/// the finger is lifted. Going back removes the last piece from the path. Handles one touch event per `Act`.
class TraceMatchInputProcessorMechanic : public LevelMechanic {
 public:
  KIND(TraceMatchInputProcessorMechanic, LevelMechanic)
  TraceMatchInputProcessorMechanic();
  bool Act() override;
  void Clean() override { InProgressTrace.clear(); }

  std::shared_ptr<CellPositionInputEvent> GetNextInputEvent();
  /// Ignores the rest of the touch.
  void ForcePlayerToRetry();
  /// Colour of the path, or empty.
  std::string GetCurrentDesiredMatchId() const;

  std::vector<Cell*> InProgressTrace;

 private:
  void EvaluateEvent(const CellPositionInputEvent& event);
  std::vector<std::shared_ptr<MatchEvent>> SearchAlong(const std::vector<Cell*>& cells, bool enforceMinimum);
  void FinishTrace();
};

/// Validates boards for input by tracing. Existing groups are valid moves, so only boards without any group
/// are invalid.
class TraceLevelValidationWorker : public LevelMoveValidationWorker {
 public:
  KIND(TraceLevelValidationWorker, LevelMoveValidationWorker)
  bool RemoveMatchesOnInvalidBoard() override { return true; }
  bool AssertNoMatches() override { return true; }
  std::vector<Cell*> AssertOneValidMove() override { return SearchForOneRandomValidTraceMove(); }
  std::vector<Cell*> SearchForOneRandomValidTraceMove();
};

class ValidTraceMoveSearchMechanic : public ValidMoveSearchMechanic<TraceLevelValidationWorker> {
 public:
  KIND(ValidTraceMoveSearchMechanic, ValidMoveSearchMechanic)
};
