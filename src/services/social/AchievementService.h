#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/threading/AsyncSeries.h"

class GooglePlayService;
class PlayerManager;
class SagaMapProgressProfile;
class UniverseProfile;

/// Reports to the game services what the player has earned on the main map, after each won level and each
/// sign-in. Owned by the application context. Main thread only.
class AchievementService : public IAsyncInitializable {
 public:
  // Settings of the game's project there.
  static constexpr const char* LevelTen = "level-10";
  static constexpr const char* Gates[] = {"gate-1", "gate-2", "gate-3", "gate-4"};

  /// Both must outlive it.
  AchievementService(GooglePlayService& services, PlayerManager& player)
      : _services(services), _player(player) {}

  void AsyncInitialize(std::function<void()> callback) override;
  void UnlockAchievement(const std::string& id, std::function<void(bool)> callback = nullptr);
  void CheckAchievements();
  /// Those that the road holds as it stands: later worlds bring their gates along.
  static std::vector<std::string> FindOnTheRoad(const UniverseProfile& road);
  static std::vector<std::string> FindEarned(int highestLevel, int completedGates);

 private:
  GooglePlayService& _services;
  PlayerManager& _player;
};
