#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "level/engine/session/BoardEvent.h"
#include "level/engine/session/LevelCommunicator.h"

/// Board events since the last `Clean`: the queue, and the complete list for later mechanics.
class EventCommunicator : public LevelCommunicator {
 public:
  KIND(EventCommunicator, LevelCommunicator)
  void Clean() override;
  void AddEvent(std::shared_ptr<BoardEvent> boardEvent);
  /// Returns the oldest waiting event, or null.
  std::shared_ptr<BoardEvent> DequeueNextEvent();
  std::shared_ptr<BoardEvent> PeekAtNextEvent() const { return _queue.empty() ? nullptr : _queue.front(); }
  int GetCountOfExactBoardEventTypeInQueue(const Kind& kind) const;

  std::vector<std::shared_ptr<BoardEvent>> AllEvents;

 private:
  std::deque<std::shared_ptr<BoardEvent>> _queue;
};
