#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/Kind.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/RuleObject.h"
#include "level/engine/session/UpdatePackage.h"

class LevelSequence;

/// Observes a play. Called on the session's thread.
class SessionResponder {
 public:
  KIND_ROOT(SessionResponder)
  virtual ~SessionResponder() = default;
  virtual void PrepareForStart() {}
  virtual void Act() {}
  /// Called for all responders before any of them handles the package. May attach extensions.
  virtual void ModifyPackageContainer(BaseUpdatePackage& container) {}
  virtual void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) {}
  virtual void RespondToSequenceStart(LevelSequence& sequence) {}
  virtual void RespondToSequenceEnd(LevelSequence& sequence) {}
  virtual void RespondToPing(const std::shared_ptr<Ping>& ping, bool wasPingSuccessful) {}
  /// Receives objects that aren't packages, such as scored events.
  virtual void DirectUpdate(const std::shared_ptr<RuleObject>& object, const std::string& id,
                            LevelMechanic* mechanic, LevelCommunicationAccessor* communication,
                            LevelSequence* sequence) {}

  void AttachSession(ILevelSessionAccessor& session) { SessionCallbacks = &session; }
  /// The package and all nested ones, parents before children.
  static std::vector<std::shared_ptr<BaseUpdatePackage>> GetAllIndividualPackages(
      const std::shared_ptr<BaseUpdatePackage>& container);

  ILevelSessionAccessor* SessionCallbacks = nullptr;
};
