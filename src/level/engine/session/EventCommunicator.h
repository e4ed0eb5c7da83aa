#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "level/engine/session/BoardEvent.h"
#include "level/engine/session/LevelCommunicator.h"

/// The board events of the current turn: those that wait, and all of them for later mechanics to look up.
class EventCommunicator : public LevelCommunicator {
 public:
  KIND(EventCommunicator, LevelCommunicator)
  void Clean() override;
  void AddEvent(std::shared_ptr<BoardEvent> boardEvent);
  /// The oldest that waits, or none.
  std::shared_ptr<BoardEvent> DequeueNextEvent();
  std::shared_ptr<BoardEvent> PeekAtNextEvent() const { return _queue.empty() ? nullptr : _queue.front(); }
  int GetCountOfExactBoardEventTypeInQueue(const Kind& kind) const;

  std::vector<std::shared_ptr<BoardEvent>> AllEvents;

 private:
  std::deque<std::shared_ptr<BoardEvent>> _queue;
};
