/*
 * Takes one waiting board event per act, reports it, scores it and then executes it. An empty
 * queue makes `Act` return false without sending anything.
 */
#include "level/engine/session/ReactToEventMechanic.h"

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/ScoreModule.h"

void BoardEventUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("BoardEventId", BoardEventId);
}

ReactToEventMechanic::ReactToEventMechanic() {
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

bool ReactToEventMechanic::Act() {
  const std::shared_ptr<BoardEvent> event = GetCommunicator<EventCommunicator>()->DequeueNextEvent();
  if (!event) return false;
  auto package = std::make_shared<BoardEventUpdatePackage>();
  package->BoardEventId = event->Id;
  // The id has to be stored before the next two calls: the score is added with it as its
  // reference, and the event carries it while it is handled.
  event->UniquePackageContainerId = SendPackage(std::move(package), event->CreationReferenceId);
  GetCommunicator<ScoreCommunicator>()->WriteModule().AddScore(event, event->UniquePackageContainerId, this,
                                                               GetCommunication(), AssociatedSequence);
  event->HandleEvent(GetCommunication(), AssociatedSequence);
  return true;
}
