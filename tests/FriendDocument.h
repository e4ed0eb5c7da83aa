#pragma once

#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"

/// The document of a friend as the server sends it. `name` becomes the display name and part of the server's
/// and the social network's id, `highest` the highest unlocked node, `score` the score in the first level.
inline std::shared_ptr<PlayerData> MakeFriendDocument(const PlayerManager& player, const std::string& name,
                                                      const char* highest, int score = 0) {
  const auto data = player.NewPlayer("server-" + name);
  data->facebookId = "id-" + name;
  data->DisplayName = name;
  const auto progress =
      std::dynamic_pointer_cast<SagaMapProgressProfile>(data->UniverseProgresses.Get("main"));
  progress->HighestNodeUnlocked = NodeLocation(highest);
  const auto level = std::make_shared<LevelProgressProfile>();
  level->Score = score;
  progress->LinearProgress.Set("main_1_1", level);
  return data;
}
