#pragma once

#include <exception>
#include <string>

class GameSummaryUpdate;
class LevelSession;
class NodeProfile;
struct LevelSelection;

/// Applies the result of a level to the player's progress, history and lives, to analytics and to the map.
/// Does nothing without a player. Main thread only, after the session has ended.
class LevelProgressUpdater {
 public:
  /// session null: the result wasn't played.
  static void RecordWinLevel(const LevelSession* session, const GameSummaryUpdate& summary,
                             const LevelSelection& selection);
  static void RecordLoseLevel(const LevelSession& session, const GameSummaryUpdate& summary,
                              const LevelSelection& selection);
  /// Stores the recording of the play. exception: reason for its end, or null.
  static void SendRecordedGame(const LevelSession& session, const NodeProfile* node,
                               const std::exception_ptr& exception);
  /// Previous best score of the last won level.
  static int GetLastScore() { return _lastScore; }

  /// Selects the level after this one: the next one of its node, or else the first one of the next node. Null
  /// selects the player's current level. Returns false if there is none.
  static bool SelectNextLevel(const LevelSelection* last);

 private:
  static inline int _lastScore = 0;
};
