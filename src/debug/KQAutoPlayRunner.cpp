/*
 * Supplies the game's own sessions and recordings to the general auto-play runner. `CreateSession`
 * attaches a responder to the session, `StartSessionWithLevel` gives that responder the run's
 * name, and `BuildRecording` finally fetches the recording from it. These three depend on the same
 * responder type.
 */
#include "debug/KQAutoPlayRunner.h"

#include "context/Debugging.h"
#include "level/rules/ai/KQAutoPlayUpdateResponder.h"
#include "level/rules/modes/MakeLevelSession.h"
#include "level/rules/session/KQSessionProfile.h"
#include "meta/catalogue/NodeProfile.h"

using Debugging = KQConstants::Debugging;

void KQAutoPlayRunner::PrepareForAutoPlayer() {
  Debugging::Debug_PlayOption = Debugging::Debug_PlayOptions::AutoQuick;
}

void KQAutoPlayRunner::CleanupAutoPlayer() {
  Debugging::Debug_PlayOption = Debugging::Debug_PlayOptions::Player;
}

std::shared_ptr<LevelSession> KQAutoPlayRunner::CreateSession(
    std::shared_ptr<const LevelProfile> profile, std::shared_ptr<const LevelAdditions> additions) {
  const auto* level = dynamic_cast<const KQSessionProfile*>(profile.get());
  // A null profile or one of another type ends here, because the cast gives null for both.
  if (!level) return nullptr;
  std::shared_ptr<LevelSession> session = MakeLevelSession(*level, std::move(additions), -1);
  session->AddResponder<KQAutoPlayUpdateResponder>();
  return session;
}

std::shared_ptr<AutoPlayLevelRecording> KQAutoPlayRunner::MakeRecordingObject() {
  return std::make_shared<KQAutoPlayLevelRecording>();
}

std::shared_ptr<AutoPlayGroupRecording> KQAutoPlayRunner::MakeGroupRecording(const NodeProfile* node,
                                                                             const LevelProfile& profile) {
  // Without a node, the group is recorded with an empty location.
  return std::make_shared<KQAutoPlayGroupRecording>(node ? NodeLocation(node).Export() : "", profile);
}

std::shared_ptr<AutoPlayLevelRecording> KQAutoPlayRunner::BuildRecording(
    const std::shared_ptr<LevelSession>& session, std::exception_ptr failure) {
  std::shared_ptr<AutoPlayLevelRecording> recording = AutoPlayerRunner::BuildRecording(session, failure);
  if (const auto* recorder = session ? session->GetUpdateResponder<KQAutoPlayUpdateResponder>() : nullptr) {
    // The responder's recording replaces the general one, so the replay has to be carried over
    // first. Without a session or responder, the general recording is kept.
    recorder->Recording->ReplayRecording = recording->ReplayRecording;
    recording = recorder->Recording;
  }
  try {
    // An exception pointer can't be read directly. Throwing it again gives access to the message,
    // and the last handler covers types that aren't derived from `std::exception`.
    if (failure) std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    recording->ExceptionMessage = error.what();
  } catch (...) {
    recording->ExceptionMessage = "unknown failure";
  }
  return recording;
}

void KQAutoPlayRunner::StartSessionWithLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                                             std::shared_ptr<const RequiredLevelDataProfile> data,
                                             RespondToRoutineCompletion completion) {
  if (!data) {
    const auto failure = std::make_exception_ptr(std::runtime_error("the levels' presets are missing"));
    ErrorHandler(failure);
    // The completion is called here too, so that whoever waits for this session learns of the
    // failure.
    return completion(CurrentSession, failure);
  }
  // Expects `CurrentSession` to have the responder from `CreateSession`, as the pointer isn't
  // checked. The name is set before the base class starts the level.
  CurrentSession->GetUpdateResponder<KQAutoPlayUpdateResponder>()->AutoPlaySessionId = name;
  AutoPlayerRunner::StartSessionWithLevel(name, selection, std::move(data), std::move(completion));
}
