#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/extensions/AutoPlayLevelRecording.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"
#include "level/engine/session/LevelAdditions.h"

class LevelSession;
class LevelSessionRoutine;
class NodeProfile;

/// A level to play, with its place on the map when it has one.
struct AutoPlayLevelSelection {
  std::shared_ptr<const NodeProfile> Node;
  std::string UniqueId;
  std::shared_ptr<const LevelProfile> Profile;
};

/// An order to play levels a number of times.
struct QueuedAutoPlayRun {
  std::string Name;
  int Times = 0;
  std::vector<AutoPlayLevelSelection> SelectedLevels;
  std::shared_ptr<const LevelAdditions> Additions;
  /// Stop repeating a level once it is won.
  bool IsEarlyExitMode = false;
};

/// Plays levels unattended, one play after the other on a thread of its own, and records each. Plays under
/// way keep it alive; make it shared.
class AutoPlayerRunner : public std::enable_shared_from_this<AutoPlayerRunner> {
 public:
  using CompletedAutoPlay = std::function<void(std::shared_ptr<AutoPlayGroupRecording>)>;
  using CompletedLevel = std::function<void(std::shared_ptr<AutoPlayLevelRecording>)>;
  /// The session is none when none could be made; the failure is null when the play ended normally.
  using RespondToRoutineCompletion = std::function<void(std::shared_ptr<LevelSession>, std::exception_ptr)>;

  static constexpr const char* AutoPlayRoutineTag = "autoplay";
  /// Where the debug tools keep a replay selection.
  static constexpr const char* ReplaySelectionKey = "selection_level_replay";

  virtual ~AutoPlayerRunner() = default;

  /// Answers the group at once; it fills up as plays end. The completion comes on the main thread when
  /// `QueueCompletionOnMainThread` is set, else on the thread of the plays.
  std::shared_ptr<AutoPlayGroupRecording> RunAutoPlayOnLevelForTime(
      const std::string& name, int timesLeft, const AutoPlayLevelSelection& selection,
      std::shared_ptr<const RequiredLevelDataProfile> data, const QueuedAutoPlayRun& run,
      CompletedAutoPlay completion);

  bool QueueCompletionOnMainThread = false;
  /// For reading recordings.
  ConverterList Converters;
  /// Set from any thread: the level's run stops after the current play.
  std::atomic<bool> ShouldQuit = false;

  virtual void PrepareForAutoPlayer() {}
  virtual void CleanupAutoPlayer() {}

 protected:
  /// None, or an exception, counts as a failed play.
  virtual std::shared_ptr<LevelSession> CreateSession(std::shared_ptr<const LevelProfile> profile,
                                                      std::shared_ptr<const LevelAdditions> additions) = 0;
  virtual std::shared_ptr<AutoPlayLevelRecording> MakeRecordingObject();
  virtual std::shared_ptr<AutoPlayGroupRecording> MakeGroupRecording(const NodeProfile* node,
                                                                     const LevelProfile& profile) = 0;
  /// Keeps the replay; the game adds its results and the failure.
  virtual std::shared_ptr<AutoPlayLevelRecording> BuildRecording(const std::shared_ptr<LevelSession>& session,
                                                                 std::exception_ptr failure);
  virtual void StartLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                          std::shared_ptr<const RequiredLevelDataProfile> data,
                          std::shared_ptr<const LevelAdditions> additions,
                          RespondToRoutineCompletion completion);
  virtual void ErrorHandler(std::exception_ptr failure);
  virtual void StartSessionWithLevel(const std::string& name, const AutoPlayLevelSelection& selection,
                                     std::shared_ptr<const RequiredLevelDataProfile> data,
                                     RespondToRoutineCompletion completion);

  std::shared_ptr<LevelSession> CurrentSession;
  std::shared_ptr<LevelSessionRoutine> CurrentRoutine;

 private:
  struct Run;
  void RecurseOverLevel(const std::shared_ptr<Run>& run);
};
