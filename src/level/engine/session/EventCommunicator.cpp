#include "level/engine/session/EventCommunicator.h"

void EventCommunicator::Clean() {
  AllEvents.clear();
  _queue.clear();
  _counts.clear();
}

void EventCommunicator::AddEvent(std::shared_ptr<BoardEvent> boardEvent) {
  ++_counts[&boardEvent->GetKind()];
  AllEvents.push_back(boardEvent);
  _queue.push_back(std::move(boardEvent));
}

std::shared_ptr<BoardEvent> EventCommunicator::DequeueNextEvent() {
  if (_queue.empty()) return nullptr;
  std::shared_ptr<BoardEvent> event = std::move(_queue.front());
  _queue.pop_front();
  --_counts[&event->GetKind()];
  return event;
}

int EventCommunicator::GetCountOfExactBoardEventTypeInQueue(const Kind& kind) const {
  const auto found = _counts.find(&kind);
  return found == _counts.end() ? 0 : found->second;
}
