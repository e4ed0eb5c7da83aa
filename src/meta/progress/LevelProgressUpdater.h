#pragma once

#include <exception>
#include <string>

class GameSummaryUpdate;
class LevelSession;
class NodeProfile;
struct LevelSelection;

/// Takes what happened in a level into all that lasts: the player's progress, history and lives, analytics
/// and the map's next visit. Does nothing without a player. Main thread only, when the session has ended.
class LevelProgressUpdater {
 public:
  /// Null: nobody played.
  static void RecordWinLevel(const LevelSession* session, const GameSummaryUpdate& summary,
                             const LevelSelection& selection);
  static void RecordLoseLevel(const LevelSession& session, const GameSummaryUpdate& summary,
                              const LevelSelection& selection);
  /// Keeps the recording of the play. The exception is that which ended it, or null.
  static void SendRecordedGame(const LevelSession& session, const NodeProfile* node,
                               const std::exception_ptr& exception);
  /// The best score that the last won level had before.
  static int GetLastScore() { return _lastScore; }

  /// Selects the level to play after this one: the next one of its node, else the first one of the next node.
  /// Null for the level where the player stands. False when there is none.
  static bool SelectNextLevel(const LevelSelection* last);

 private:
  static inline int _lastScore = 0;
};
