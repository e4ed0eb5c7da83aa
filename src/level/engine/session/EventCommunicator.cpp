/*
 * Records each board event twice: in a queue that is consumed from the front, and in a list that
 * dequeuing leaves untouched until `Clean` empties both.
 */
#include "level/engine/session/EventCommunicator.h"

#include <algorithm>

void EventCommunicator::Clean() {
  AllEvents.clear();
  _queue.clear();
}

void EventCommunicator::AddEvent(std::shared_ptr<BoardEvent> boardEvent) {
  AllEvents.push_back(boardEvent);
  _queue.push_back(std::move(boardEvent));
}

std::shared_ptr<BoardEvent> EventCommunicator::DequeueNextEvent() {
  if (_queue.empty()) return nullptr;
  // Takes the pointer out before the pop destroys its slot.
  std::shared_ptr<BoardEvent> event = std::move(_queue.front());
  _queue.pop_front();
  return event;
}

int EventCommunicator::GetCountOfExactBoardEventTypeInQueue(const Kind& kind) const {
  return static_cast<int>(
      std::ranges::count_if(_queue, [&](const auto& event) { return event->GetKind() == kind; }));
}
