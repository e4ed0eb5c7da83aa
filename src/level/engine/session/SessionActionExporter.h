#pragma once

#include <memory>
#include <vector>

#include "level/engine/session/SessionResponder.h"

/// Sends a session's packages and notifications to its responders, in the order of their addition.
class SessionActionExporter {
 public:
  void AddResponder(std::shared_ptr<SessionResponder> responder) {
    _responders.push_back(std::move(responder));
  }
  void RemoveResponder(const SessionResponder& responder);
  std::vector<std::shared_ptr<SessionResponder>> GetAllResponders() const { return _responders; }
  template <class T>
  T* GetResponder() const {
    for (const auto& responder : _responders) {
      if (T* found = As<T>(responder.get())) return found;
    }
    return nullptr;
  }
  void Send(const std::shared_ptr<BaseUpdatePackage>& package);
  void SendSequenceStart(LevelSequence& sequence);
  void SendSequenceEnd(LevelSequence& sequence);
  void SendAct();
  /// Sends an object that isn't a package, such as a scored event.
  void SendDirectUpdate(const std::shared_ptr<RuleObject>& object, LevelSequence* sequence);
  void SendPing(const std::shared_ptr<Ping>& ping, bool wasPingSuccessful);

 private:
  std::vector<std::shared_ptr<SessionResponder>> _responders;
};
