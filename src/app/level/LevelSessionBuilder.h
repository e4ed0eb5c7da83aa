#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/LevelSessionRoutine.h"
#include "level/rules/session/KQSessionProfile.h"

class KQLevelAdditions;
class LevelInputReceiver;
class LevelSession;
class LevelViewUpdateResponder;
class NodeProfile;
class RequiredLevelDataProfile;
class SessionResponder;

/// Creates the session of a level, starts it on its thread, and ends it with the scene. Owned by the level
/// scene's controller. Automatic plays use its static functions.
class LevelSessionBuilder {
 public:
  using SessionPtr = std::shared_ptr<LevelSession>;
  using LevelPtr = std::shared_ptr<const KQSessionProfile>;
  using DataPtr = std::shared_ptr<const RequiredLevelDataProfile>;
  using NodePtr = std::shared_ptr<const NodeProfile>;
  /// The exception is null on success.
  using EndHandler =
      std::function<void(const SessionPtr&, const LevelPtr&, const NodePtr&, std::exception_ptr)>;
  using ExceptionHandler = std::function<void(const SessionPtr&, const NodePtr&, std::exception_ptr)>;

  /// Tag of sessions for the level on the screen.
  static constexpr const char* DisplayRoutineTag = "playthrough";

  /// If set, the session isn't recorded.
  bool IsInstantReplay = false;

  /// Seed -1 asks for a new one. The responders get each package before the views do.
  void CreateLevel(NodePtr node, const LevelPtr& level, std::shared_ptr<const KQLevelAdditions> additions,
                   int seed, const std::vector<std::shared_ptr<SessionResponder>>& responders);
  void StartSession(const LevelPtr& level, const DataPtr& data, EndHandler endHandler,
                    ExceptionHandler exceptionHandler);
  /// Lets the session continue with the start of the game.
  void LevelIsReadyToShow();
  void ForceQuitSession();
  void AttachResponder(std::shared_ptr<SessionResponder> responder);

  const std::shared_ptr<LevelViewUpdateResponder>& GetUpdater() const { return _updater; }
  const SessionPtr& GetSession() const { return _session; }
  ILevelSessionCallbacks* GetCallbacks() const { return _routine.get(); }
  std::vector<std::shared_ptr<LevelInputReceiver>> GetInputReceivers() const;
  const NodePtr& GetNodeProfile() const { return _node; }

  /// Creates a session with responders that record the play and keep its result.
  static SessionPtr CreateSessionWithLevel(const KQSessionProfile& level,
                                           std::shared_ptr<const KQLevelAdditions> additions, int seed);
  static void StartSession(const std::string& routineTag, LevelSessionRoutine& routine,
                           const SessionPtr& session, const NodePtr& node, const LevelPtr& level,
                           const DataPtr& data, LevelSessionRoutine::Completion endRoutineCompletion,
                           ExceptionHandler optionalExceptionCompletion);
  static std::string MessageOf(const std::exception_ptr& exception);

 private:
  NodePtr _node;
  std::shared_ptr<LevelSessionRoutine> _routine;
  SessionPtr _session;
  std::shared_ptr<LevelViewUpdateResponder> _updater;
};
