#pragma once

#include <memory>
#include <string>

#include "framework/core/Signal.h"
#include "meta/catalogue/NodeLocation.h"

class NodeProfile;
class UniverseProfile;

/// Takes developers anywhere on the map without playing. What can't be done is left alone. Owned by the
/// application context.
class DebugManager {
 public:
  /// Brings a play that somebody sent to this device: {"ir": {"data": the recording}}.
  static constexpr const char* InstantReplayMessage = "SendInstantReplayMessage";

  DebugManager();

  /// Wins the next level of the node, as if it had been played. Null: of the highest node that is open.
  void BeatCurrentLevelFromCheatUIButton(std::shared_ptr<NodeProfile> node, int stars);
  void BeatCurrentLevel(int stars) { BeatCurrentLevelFromCheatUIButton(nullptr, stars); }
  /// Counts one more loss of the level that was played last. Takes no life.
  void FailCurrentLevel();

  // All of these end on the map.
  void UnlockToLevel(const NodeLocation& location);
  /// The start of the second world.
  void UnlockToLevel11();
  /// The start of the third world, with the shops known.
  void UnlockToLevel21();
  void UnlockToEndOfWorld();
  void UnlockAllLevels();
  void UnlockToNextGate();
  void RevertToLastGate();
  void ClearShopProgressForEveryShopInCurrentWorld();

  /// Opens a universe that is tried out, and stays where the player is.
  static void UnlockDebugUniverseLevels(const UniverseProfile& universe);

  /// A new player takes the place of this one, on the server too, and the game starts from the title. Nothing
  /// happens when a server that knows the player can't be reached: its progress would come back.
  static void Debug_RelaunchWithNewPlayer();
  /// The server takes the document as it is here, whatever it has.
  static void Debug_OverrideSave();

 private:
  static void InstantReplayHandler(const std::string& message);
  Subscription _replays;
};
