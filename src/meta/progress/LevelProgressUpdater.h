#pragma once

#include <exception>
#include <string>

class GameSummaryUpdate;
class LevelSession;
class NodeProfile;
struct LevelSelection;

/// Applies the result of a level to the player's progress, history and lives, to analytics and to the map.
/// Main thread only.
class LevelProgressUpdater {
 public:
  /// session: null for a win simulated by the debug tools.
  static void RecordWinLevel(const LevelSession* session, const GameSummaryUpdate& summary,
                             const LevelSelection& selection);
  static void RecordLoseLevel(const LevelSession& session, const GameSummaryUpdate& summary,
                              const LevelSelection& selection);
  /// Stores the play and sends its recording. exception: error that ended the play, or null.
  static void SendRecordedGame(const LevelSession& session, const NodeProfile* node,
                               const std::exception_ptr& exception);
  /// Previous best score of the last won level.
  static int GetLastScore() { return _lastScore; }

 private:
  static inline int _lastScore = 0;
};
