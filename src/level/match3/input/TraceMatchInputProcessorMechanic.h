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

/// How far the finger's way over the pieces has come. The last one of a way has no cells.
class TraceUpdatePackage : public UpdatePackage {
 public:
  KIND(TraceUpdatePackage, UpdatePackage)
  TraceUpdatePackage() = default;
  explicit TraceUpdatePackage(const std::vector<Cell*>& cells);
  void Describe(Fields& fields) override;

  std::vector<PositionProfile> CurrentCellsTraced;
  /// The way was a match.
  bool IsCompleted = false;
};

/// For levels played by tracing: a finger drawn over equal pieces that touch each other clears them when it
/// is lifted. Going back takes the last piece off the way. One touch event an `Act`.
class TraceMatchInputProcessorMechanic : public LevelMechanic {
 public:
  KIND(TraceMatchInputProcessorMechanic, LevelMechanic)
  TraceMatchInputProcessorMechanic();
  bool Act() override;
  void Clean() override { InProgressTrace.clear(); }

  std::shared_ptr<CellPositionInputEvent> GetNextInputEvent();
  /// The rest of the touch is ignored.
  void ForcePlayerToRetry();
  /// The colour of the way; empty when there is none.
  std::string GetCurrentDesiredMatchId() const;

  std::vector<Cell*> InProgressTrace;

 private:
  void EvaluateEvent(const CellPositionInputEvent& event);
  std::vector<std::shared_ptr<MatchEvent>> SearchAlong(const std::vector<Cell*>& cells, bool enforceMinimum);
  void FinishTrace();
};

/// Checks the board of a level played by tracing. A group that lies ready is a move, so only a board without
/// any is invalid.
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
