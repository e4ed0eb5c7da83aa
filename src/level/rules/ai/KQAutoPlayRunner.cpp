/*
 * Supplies automatic plays with their sessions and recordings. CreateSession attaches a
 * KQAutoPlayUpdateResponder, which fills a recording of its own during the play. BuildRecording
 * later finds that responder in the session and returns its recording.
 */
#include "level/rules/ai/KQAutoPlayRunner.h"

#include "level/rules/ai/KQAutoPlayUpdateResponder.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQSessionProfile.h"

std::shared_ptr<LevelSession> KQAutoPlayRunner::CreateSession(
    std::shared_ptr<const LevelProfile> profile, std::shared_ptr<const LevelAdditions> additions) {
  // Other profile classes, and a null profile, yield no session.
  const auto* level = dynamic_cast<const KQSessionProfile*>(profile.get());
  if (!level) return nullptr;
  std::shared_ptr<LevelSession> session = MakeLevelSession(*level, std::move(additions), -1);
  session->AddResponder<KQAutoPlayUpdateResponder>();
  return session;
}

std::shared_ptr<AutoPlayLevelRecording> KQAutoPlayRunner::MakeRecordingObject() {
  return std::make_shared<KQAutoPlayLevelRecording>();
}

std::shared_ptr<AutoPlayGroupRecording> KQAutoPlayRunner::MakeGroupRecording(const NodeProfile*,
                                                                             const LevelProfile& profile) {
  return std::make_shared<KQAutoPlayGroupRecording>("", profile);
}

std::shared_ptr<AutoPlayLevelRecording> KQAutoPlayRunner::BuildRecording(
    const std::shared_ptr<LevelSession>& session, std::exception_ptr failure) {
  std::shared_ptr<AutoPlayLevelRecording> recording = AutoPlayerRunner::BuildRecording(session, failure);
  if (const auto* recorder = session ? session->GetUpdateResponder<KQAutoPlayUpdateResponder>() : nullptr) {
    // The base class's recording is replaced next, so its replay has to be copied over first.
    recorder->Recording->ReplayRecording = recording->ReplayRecording;
    recording = recorder->Recording;
  }
  // An exception_ptr can only be read by rethrowing it. Without a failure nothing is thrown and
  // the message stays as it was.
  try {
    if (failure) std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    recording->ExceptionMessage = error.what();
  } catch (...) {
    recording->ExceptionMessage = "unknown failure";
  }
  return recording;
}
