/*
 * Builds a level's session with its responders and hands it to a routine that runs it under a tag.
 * CreateLevel() has to come first, since StartSession() and AttachResponder() use the routine and
 * session it stores without a check. StartSession() then passes on a setup callback, which loads,
 * populates, builds and prepares the session in that order, and two more for its end and for
 * exceptions. The static overload does the same for a session and routine supplied by the caller,
 * without touching a builder's members.
 */
#include "app/level/LevelSessionBuilder.h"

#include "framework/core/Log.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LevelSessionRoutine.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/modes/MakeLevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQLevelSession.h"
#include "meta/catalogue/NodeProfile.h"

namespace {

const Logger logger("LevelSessionBuilder");

/// Polling interval of an idle session. Touches wake it immediately.
constexpr int IdleSleepMilliseconds = 100;

}  // namespace

// Rethrows the exception to reach its text, because an exception_ptr can't be inspected directly.
// A null pointer gives an empty string, and a thrown value that isn't a std::exception gives the
// fixed text.
std::string LevelSessionBuilder::MessageOf(const std::exception_ptr& exception) {
  try {
    if (exception) std::rethrow_exception(exception);
  } catch (const std::exception& error) {
    return error.what();
  } catch (...) {
    return "an unknown error";
  }
  return "";
}

LevelSessionBuilder::SessionPtr LevelSessionBuilder::CreateSessionWithLevel(
    const KQSessionProfile& level, std::shared_ptr<const KQLevelAdditions> additions, int seed) {
  SessionPtr session = MakeLevelSession(level, std::move(additions), seed);
  session->AddResponder<InstantReplayRecorderResponder>();
  session->AddResponder<GameResultsResponder>();
  return session;
}

void LevelSessionBuilder::CreateLevel(NodePtr node, const LevelPtr& level,
                                      std::shared_ptr<const KQLevelAdditions> additions, int seed,
                                      const std::vector<std::shared_ptr<SessionResponder>>& responders) {
  _routine = std::make_shared<LevelSessionRoutine>();
  _routine->QueueCompletionOnMainThread = true;
  _routine->UsePersistantThread = true;
  // The session of the previous scene may still be ending on that thread.
  _routine->AllowQueuedNextRunnerOnPersistantThread = true;
  _session = CreateSessionWithLevel(*level, std::move(additions), seed);
  _node = std::move(node);
  // The session comes with a recorder from CreateSessionWithLevel(), which a replay takes out
  // again. The loop ends once the lookup finds none, so it also covers several recorders.
  if (IsInstantReplay) {
    while (auto* recorder = _session->GetUpdateResponder<InstantReplayRecorderResponder>()) {
      _session->GetExporter().RemoveResponder(*recorder);
    }
  }
  for (const auto& responder : responders) _session->AddResponder(responder);
  // Added after the other responders: the main thread may play a package as soon as this one has it, and then
  // reads the results of the others.
  _updater = _session->AddResponder<LevelViewUpdateResponder>();
}

void LevelSessionBuilder::StartSession(const LevelPtr& level, const DataPtr& data, EndHandler endHandler,
                                       ExceptionHandler exceptionHandler) {
  LevelSessionRoutine::SetSessionSleepForTag(DisplayRoutineTag, IdleSleepMilliseconds);
  StartSession(
      DisplayRoutineTag, *_routine, _session, _node, level, data,
      [endHandler = std::move(endHandler), session = std::weak_ptr(_session), level,
       node = _node](std::exception_ptr exception) {
        if (const SessionPtr ended = session.lock()) endHandler(ended, level, node, exception);
      },
      std::move(exceptionHandler));
}

void LevelSessionBuilder::StartSession(const std::string& routineTag, LevelSessionRoutine& routine,
                                       const SessionPtr& session, const NodePtr& node, const LevelPtr& level,
                                       const DataPtr& data,
                                       LevelSessionRoutine::Completion endRoutineCompletion,
                                       ExceptionHandler optionalExceptionCompletion) {
  // Set before the routine begins, so that the running session sees it. A node that is null or no
  // shop gives false, and the level is read only for a shop.
  if (auto* rules = dynamic_cast<KQLevelSession*>(session.get())) {
    const auto* shop = dynamic_cast<const ShopNodeProfile*>(node.get());
    rules->IsLastLevelInShop = shop && shop->GetLastLevelInShopIdentifier() == level->UniqueIdentifier;
  }
  const bool hasStarted = routine.BeginSessionRoutine(
      session,
      [node, level, data](LevelSession& running) {
        running.LoadSessionInformation();
        running.PopulateWithLevelProfile(node, level, data);
        running.BuildSession(*level, *data);
        running.PrepareForStart();
      },
      std::move(endRoutineCompletion),
      [session = std::weak_ptr(session), node,
       optionalExceptionCompletion = std::move(optionalExceptionCompletion)](std::exception_ptr exception) {
        logger.Error("{}", MessageOf(exception));
        if (optionalExceptionCompletion) optionalExceptionCompletion(session.lock(), node, exception);
      },
      routineTag);
  if (!hasStarted) throw std::runtime_error("no thread took the level's session");
}

void LevelSessionBuilder::LevelIsReadyToShow() {
  if (_routine) _routine->ExitSequence(KQLevelSession::SequenceGameDelay);
}

void LevelSessionBuilder::ForceQuitSession() {
  // Works through the tag, not through this builder's routine, so it needs no session created
  // here.
  LevelSessionRoutine::AbortSessionsByTag(DisplayRoutineTag);
}

void LevelSessionBuilder::AttachResponder(std::shared_ptr<SessionResponder> responder) {
  _session->AddResponder(std::move(responder));
}

std::vector<std::shared_ptr<LevelInputReceiver>> LevelSessionBuilder::GetInputReceivers() const {
  return _session ? _session->GetAllInputRecievers() : std::vector<std::shared_ptr<LevelInputReceiver>>();
}
