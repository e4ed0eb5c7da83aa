#pragma once

#include <memory>
#include <optional>

#include "meta/catalogue/NodeLocation.h"

struct LevelSelection;

/// Takes the results of levels into the player's progress. There is no account yet, so the progress lasts as
/// long as the game runs.
class LevelProgressUpdater {
 public:
  /// Opens the node after the level's.
  static void RecordWinLevel(const LevelSelection& selection);
  /// The first node for a new player; nothing while there is no catalogue.
  static std::optional<NodeLocation> GetHighestNodeUnlocked();
  /// Selects the level to play after this one: the next one of its node, else the first one of the next node.
  /// Null for the first level of the highest node. False when there is none.
  static bool SelectNextLevel(const LevelSelection* last);

 private:
  static inline std::optional<NodeLocation> _highestNodeUnlocked;
};
