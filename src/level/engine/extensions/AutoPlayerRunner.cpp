/*
 * Repeats a level by chaining callbacks instead of looping, because a play may end on another
 * thread. `RecurseOverLevel` starts a play through `StartLevel` and `StartSessionWithLevel`. When
 * it ends, the completion builds a recording, adds it to the group and either starts the next play
 * or reports the group. A play that fails to start takes the same path, so it is recorded and
 * counted too. The current session and routine are replaced for each play, so one runner can serve
 * only one run at a time.
 */
#include "level/engine/extensions/AutoPlayerRunner.h"

#include <iostream>

#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LevelSessionRoutine.h"

/// The remaining plays of a level.
struct AutoPlayerRunner::Run {
  std::string Name;
  // Includes the play in progress, as it is lowered only after that play is recorded.
  int TimesLeft;
  AutoPlayLevelSelection Selection;
  std::shared_ptr<const RequiredLevelDataProfile> Data;
  std::shared_ptr<const LevelAdditions> Additions;
  bool IsEarlyExitMode;
  std::shared_ptr<AutoPlayGroupRecording> Group;
  CompletedAutoPlay Completion;
};

std::shared_ptr<AutoPlayGroupRecording> AutoPlayerRunner::RunAutoPlayOnLevelForTime(
    const std::string& name, int timesLeft, const AutoPlayLevelSelection& selection,
    std::shared_ptr<const RequiredLevelDataProfile> data, const QueuedAutoPlayRun& run,
    CompletedAutoPlay completion) {
  // The profile is dereferenced here, so a selection must have one, while its node may be null.
  const std::shared_ptr<AutoPlayGroupRecording> group =
      MakeGroupRecording(selection.Node.get(), *selection.Profile);
  group->Initialize();
  // With nothing to play, the completion still gets the empty group, so a caller waiting for it
  // isn't left hanging.
  if (timesLeft < 1) {
    if (completion) completion(group);
    return group;
  }
  RecurseOverLevel(std::make_shared<Run>(Run{name, timesLeft, selection, std::move(data), run.Additions,
                                             run.IsEarlyExitMode, group, std::move(completion)}));
  // Plays may still be adding recordings to this group when the caller receives it. Wait for the
  // completion before reading it.
  return group;
}

void AutoPlayerRunner::RecurseOverLevel(const std::shared_ptr<Run>& run) {
  // Drops the runner's hold on the previous play before a new session is created.
  CurrentSession = nullptr;
  CurrentRoutine = nullptr;
  StartLevel(
      run->Name, run->Selection, run->Data, run->Additions,
      [self = shared_from_this(), run](std::shared_ptr<LevelSession> session, std::exception_ptr failure) {
        const std::shared_ptr<AutoPlayLevelRecording> recording = self->BuildRecording(session, failure);
        run->Group->AddRecording(recording);
        --run->TimesLeft;
        // The stop conditions are checked after a play, so a run of one or more times records at
        // least one. With 3 times, the count goes 2, 1, 0 and the third play ends the run.
        if (run->TimesLeft >= 1 && !self->ShouldQuit && !(run->IsEarlyExitMode && recording->DidWin())) {
          self->RecurseOverLevel(run);
          return;
        }
        // Cleared before the completion, so that a run started from there isn't stopped by the old
        // request.
        self->ShouldQuit = false;
        if (run->Completion) run->Completion(run->Group);
      });
}

std::shared_ptr<AutoPlayLevelRecording> AutoPlayerRunner::MakeRecordingObject() {
  return std::make_shared<AutoPlayLevelRecording>();
}

std::shared_ptr<AutoPlayLevelRecording> AutoPlayerRunner::BuildRecording(
    const std::shared_ptr<LevelSession>& session, std::exception_ptr failure) {
  std::shared_ptr<AutoPlayLevelRecording> recording = MakeRecordingObject();
  // The session is null if it couldn't be created. The recording then has no replay but still
  // counts as a play.
  const auto* recorder = session ? session->GetUpdateResponder<InstantReplayRecorderResponder>() : nullptr;
  if (recorder) recording->ReplayRecording = recorder->ExportRecording();
  return recording;
}

void AutoPlayerRunner::StartLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                                  std::shared_ptr<const RequiredLevelDataProfile> data,
                                  std::shared_ptr<const LevelAdditions> additions,
                                  RespondToRoutineCompletion completion) {
  std::exception_ptr failure;
  try {
    CurrentSession = CreateSession(selection.Profile, std::move(additions));
    if (!CurrentSession)
      throw std::runtime_error("No session for the level " + selection.Profile->UniqueIdentifier);
  } catch (...) {
    failure = std::current_exception();
  }
  // Handled after the try block, so an exception from the completion isn't mistaken for a failure
  // to create this session.
  if (failure) {
    ErrorHandler(failure);
    completion(nullptr, failure);
  } else {
    StartSessionWithLevel(name, selection, std::move(data), std::move(completion));
  }
}

void AutoPlayerRunner::StartSessionWithLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                                             std::shared_ptr<const RequiredLevelDataProfile> data,
                                             RespondToRoutineCompletion completion) {
  CurrentRoutine = std::make_shared<LevelSessionRoutine>();
  CurrentRoutine->UsePersistantThread = true;
  CurrentRoutine->AllowQueuedNextRunnerOnPersistantThread = true;
  CurrentRoutine->QueueCompletionOnMainThread = QueueCompletionOnMainThread;
  // Must be added before the routine begins, as `BuildRecording` later takes the replay from it.
  CurrentSession->AddResponder<InstantReplayRecorderResponder>();
  // The selection and data are captured by value because the routine may run this after the
  // current call has returned.
  const auto prepare = [selection, data = std::move(data)](LevelSession& session) {
    session.LoadSessionInformation();
    session.PopulateWithLevelProfile(selection.Node, selection.Profile, data);
    session.BuildSession(*selection.Profile, *data);
  };
  // Holds its own session pointer, since `CurrentSession` may already belong to the next play when
  // this is called.
  const auto end = [session = CurrentSession, completion](std::exception_ptr failure) {
    completion(session, failure);
  };
  const auto logFailure = [self = shared_from_this()](std::exception_ptr failure) {
    self->ErrorHandler(failure);
  };
  // A local copy: the play may end and the next one may start before the call returns.
  const std::shared_ptr<LevelSessionRoutine> routine = CurrentRoutine;
  // If the routine doesn't start, `end` is called here so that the run goes on with a failed play
  // instead of waiting forever.
  if (!routine->BeginSessionRoutine(CurrentSession, prepare, end, logFailure, AutoPlayRoutineTag)) {
    end(std::make_exception_ptr(std::runtime_error("The thread for automatic play is busy")));
  }
}

// Rethrowing is how the message is reached through an exception pointer. The pointer must not be
// null, so call this only for real failures.
void AutoPlayerRunner::ErrorHandler(std::exception_ptr failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& error) {
    std::cout << error.what() << std::endl;
  } catch (...) {
    std::cout << "unknown failure" << std::endl;
  }
}
