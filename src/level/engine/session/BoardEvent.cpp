/*
 * Follows the causes of an event back to the first; that one must be owned by a shared_ptr.
 */
#include "level/engine/session/BoardEvent.h"

std::shared_ptr<BoardEvent> BoardEvent::GetOriginEvent() {
  BoardEvent* event = this;
  while (event->OriginEvent) event = event->OriginEvent.get();
  return event->shared_from_this();
}
