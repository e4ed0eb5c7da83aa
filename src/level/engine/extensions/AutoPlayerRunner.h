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

/// A level to play, and optionally its map node.
struct AutoPlayLevelSelection {
  std::shared_ptr<const NodeProfile> Node;
  std::string UniqueId;
  std::shared_ptr<const LevelProfile> Profile;
};

/// Request to play levels several times.
struct QueuedAutoPlayRun {
  std::string Name;
  int Times = 0;
  std::vector<AutoPlayLevelSelection> SelectedLevels;
  std::shared_ptr<const LevelAdditions> Additions;
  /// Stops repeating a level after the first win.
  bool IsEarlyExitMode = false;
};

/// Plays a level automatically several times in sequence on a separate thread, and records each play. Kept
/// alive by running plays, so create it with make_shared.
class AutoPlayerRunner : public std::enable_shared_from_this<AutoPlayerRunner> {
 public:
  using CompletedAutoPlay = std::function<void(std::shared_ptr<AutoPlayGroupRecording>)>;
  /// session is null if it couldn't be created. The exception is null if the play ended normally.
  using RespondToRoutineCompletion = std::function<void(std::shared_ptr<LevelSession>, std::exception_ptr)>;

  static constexpr const char* AutoPlayRoutineTag = "autoplay";

  virtual ~AutoPlayerRunner() = default;

  /// Returns a group to which a recording is added after each play. The completion is called after the last
  /// play, possibly on another thread unless `QueueCompletionOnMainThread` is set.
  std::shared_ptr<AutoPlayGroupRecording> RunAutoPlayOnLevelForTime(
      const std::string& name, int timesLeft, const AutoPlayLevelSelection& selection,
      std::shared_ptr<const RequiredLevelDataProfile> data, const QueuedAutoPlayRun& run,
      CompletedAutoPlay completion);

  bool QueueCompletionOnMainThread = false;
  ConverterList Converters;
  /// Stops the run after the current play. Can be set on any thread.
  std::atomic<bool> ShouldQuit = false;

  virtual void PrepareForAutoPlayer() {}
  virtual void CleanupAutoPlayer() {}

 protected:
  /// Null or an exception counts as a failed play.
  virtual std::shared_ptr<LevelSession> CreateSession(std::shared_ptr<const LevelProfile> profile,
                                                      std::shared_ptr<const LevelAdditions> additions) = 0;
  virtual std::shared_ptr<AutoPlayLevelRecording> MakeRecordingObject();
  virtual std::shared_ptr<AutoPlayGroupRecording> MakeGroupRecording(const NodeProfile* node,
                                                                     const LevelProfile& profile) = 0;
  /// Stores the replay. Overrides add the game's results and the failure.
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
