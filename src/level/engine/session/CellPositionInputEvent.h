#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "framework/values/Point.h"
#include "level/engine/board/Cell.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/engine/session/LevelInputReceiver.h"

enum class TouchState { None = 0, Began = 1, Mid = 2, End = 3 };

/// A touch on a cell. The point is relative to the cell's centre. Its coordinates range from -1 to 1 and
/// increase to the right and upwards.
class CellPositionInputEvent : public InputEvent {
 public:
  KIND(CellPositionInputEvent, InputEvent)
  CellPositionInputEvent() { AppendId("cell-position"); }
  static std::shared_ptr<CellPositionInputEvent> Make(std::optional<PositionProfile> position,
                                                      ::TouchState state, Point percent);
  bool CompareEquals(const CellPositionInputEvent& other) const;
  void Describe(Fields& fields) override;

  std::optional<PositionProfile> CellPosition;
  ::TouchState TouchState = ::TouchState::None;
  Point PercentagePointWithinCell;
};

/// Accepted touches that wait for an input mechanic.
class CellPositionInputCommunicator : public LevelCommunicator {
 public:
  KIND(CellPositionInputCommunicator, LevelCommunicator)
  void Clean() override { InputEvents.clear(); }
  bool AddCellPositionInputForState(std::shared_ptr<CellPositionInputEvent> inputEvent);
  std::shared_ptr<CellPositionInputEvent> PeekAtNextEvent() const {
    return InputEvents.empty() ? nullptr : InputEvents.front();
  }
  std::shared_ptr<CellPositionInputEvent> DequeueNextEvent();

  std::deque<std::shared_ptr<CellPositionInputEvent>> InputEvents;
};

class CellPositionLevelInputReceiver : public LevelInputReceiver {
 public:
  KIND(CellPositionLevelInputReceiver, LevelInputReceiver)
  CellPositionLevelInputReceiver();
  bool ProcessInput(const std::shared_ptr<InputEvent>& input) override;
};

/// Copy of the last cell that a touch selected. Reset by the mechanic that reads it.
class InitialCellTouchInputCommunicator : public LevelCommunicator {
 public:
  KIND(InitialCellTouchInputCommunicator, LevelCommunicator)
  std::shared_ptr<LevelCommunicator> Make() const override {
    return std::make_shared<InitialCellTouchInputCommunicator>();
  }
  std::shared_ptr<LevelCommunicator> Copy() const override;

  std::shared_ptr<Cell> TouchCell;
};
