/*
 * Calls each responder in turn for packages, sequence changes, acts, pings and direct updates. The
 * size is read again at each step, so a responder added during a call still receives that same
 * notification. Iterators could become invalid when the list grows.
 */
#include "level/engine/session/SessionActionExporter.h"

// All loops use an index, so that a responder can add others during a call.

void SessionActionExporter::RemoveResponder(const SessionResponder& responder) {
  // Compares addresses, so other responders of the same class stay.
  std::erase_if(_responders, [&](const auto& known) { return known.get() == &responder; });
}

void SessionActionExporter::Send(const std::shared_ptr<BaseUpdatePackage>& package) {
  // A separate pass, so that every responder handles the package with the changes of all the
  // others, including later ones.
  for (size_t i = 0; i < _responders.size(); ++i) _responders[i]->ModifyPackageContainer(*package);
  for (size_t i = 0; i < _responders.size(); ++i) _responders[i]->RespondToPackageContainer(package);
}

void SessionActionExporter::SendSequenceStart(LevelSequence& sequence) {
  for (size_t i = 0; i < _responders.size(); ++i) _responders[i]->RespondToSequenceStart(sequence);
}

void SessionActionExporter::SendSequenceEnd(LevelSequence& sequence) {
  for (size_t i = 0; i < _responders.size(); ++i) _responders[i]->RespondToSequenceEnd(sequence);
}

void SessionActionExporter::SendAct() {
  for (size_t i = 0; i < _responders.size(); ++i) _responders[i]->Act();
}

void SessionActionExporter::SendPing(const std::shared_ptr<Ping>& ping, bool wasPingSuccessful) {
  for (size_t i = 0; i < _responders.size(); ++i) _responders[i]->RespondToPing(ping, wasPingSuccessful);
}

void SessionActionExporter::SendDirectUpdate(const std::shared_ptr<RuleObject>& object,
                                             LevelSequence* sequence) {
  for (size_t i = 0; i < _responders.size(); ++i) {
    // Overrides must expect an empty id and null for the mechanic and the communication here.
    _responders[i]->DirectUpdate(object, "", nullptr, nullptr, sequence);
  }
}
