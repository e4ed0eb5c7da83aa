#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/threading/AsyncSeries.h"

class GooglePlayService;
class PlayerManager;
class SagaMapProgressProfile;
class UniverseProfile;

/// Reports achievements on the main map to the game services after each won level and each sign-in. Owned by
/// the application context. Main thread only.
class AchievementService : public IAsyncInitializable {
 public:
  // Ids in the game services.
  static constexpr const char* LevelTen = "level-10";
  static constexpr const char* Gates[] = {"gate-1", "gate-2", "gate-3", "gate-4"};

  /// Both must outlive this object.
  AchievementService(GooglePlayService& services, PlayerManager& player)
      : _services(services), _player(player) {}

  void AsyncInitialize(std::function<void()> callback) override;
  void UnlockAchievement(const std::string& id, std::function<void(bool)> callback = nullptr);
  void CheckAchievements();
  /// Returns the achievements that can be earned on this map.
  static std::vector<std::string> FindOnTheRoad(const UniverseProfile& road);
  static std::vector<std::string> FindEarned(int highestLevel, int completedGates);

 private:
  GooglePlayService& _services;
  PlayerManager& _player;
};
