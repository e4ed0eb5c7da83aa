#pragma once

#include <memory>
#include <string>

#include "meta/catalogue/NodeLocation.h"

class NodeProfile;
class ReplayReceiver;
class UniverseProfile;

/// Debug functions for the player's progress and account. Impossible requests are ignored. Owned by the
/// application context.
class DebugManager {
 public:
  DebugManager();
  ~DebugManager();

  /// Records a win of the node's next level and opens the map. If node is null, uses the highest unlocked
  /// node.
  void BeatCurrentLevelFromCheatUIButton(std::shared_ptr<NodeProfile> node, int stars);
  void BeatCurrentLevel(int stars) { BeatCurrentLevelFromCheatUIButton(nullptr, stars); }
  /// Adds a loss of the last played level without taking a life. Ignores gates and shops.
  void FailCurrentLevel();

  // These functions open the map when they are done.
  void UnlockToLevel(const NodeLocation& location);
  /// Unlocks all levels up to the first one of the second world.
  void UnlockToLevel11();
  /// Unlocks all levels up to the first one of the third world, and marks the shop tutorials as seen.
  void UnlockToLevel21();
  void UnlockToEndOfWorld();
  void UnlockAllLevels();
  void UnlockToNextGate();
  void RevertToLastGate();
  void ClearShopProgressForEveryShopInCurrentWorld();

  /// Unlocks all levels of the selected test universe. Ignores the main universe.
  static void UnlockDebugUniverseLevels(const UniverseProfile& universe);

  /// Replaces the player by a new one, also on the server, and restarts at the title. Does nothing if the
  /// server knows the player but can't be reached, because the next sync would restore the old progress.
  static void Debug_RelaunchWithNewPlayer();
  /// Overwrites the server's document with the local one.
  static void Debug_OverrideSave();

 private:
  std::unique_ptr<ReplayReceiver> _replays;
};
