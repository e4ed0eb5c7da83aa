/*
 * Queues a launch as an event and, once that event is handled, lets the launched object run its
 * own effect with the stored information.
 */
#include "level/match3/powerups/LaunchEvent.h"

#include "level/engine/session/EventCommunicator.h"

void LaunchEvent::SendLaunchEvent(EventCommunicator& comm, LaunchableItemInformation info) {
  auto event = std::make_shared<LaunchEvent>();
  event->LaunchInfo = std::move(info);
  comm.AddEvent(std::move(event));
}

void LaunchEvent::HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {
  LaunchInfo.Launchable->DoLaunchEffect(LaunchInfo, sequence, accessor);
}
