/*
 * Works out the earned achievements from the progress on the main map and reports them with the
 * number of stars. CheckAchievements runs once at the start and again at each sign-in, and does
 * nothing without a log-in or progress. The rules are in FindEarned, which FindOnTheRoad also uses
 * to tell what a whole map can give.
 */
#include "services/social/AchievementService.h"

#include "context/Debugging.h"
#include "framework/core/Log.h"
#include "meta/catalogue/UniverseProfile.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "services/social/GooglePlayService.h"

namespace {
const Logger logger("AchievementService");
}

void AchievementService::AsyncInitialize(std::function<void()> callback) {
  using Debugging = KQConstants::Debugging;
  if (!Debugging::IsUsingPersistantOption(Debugging::DisableAchievements)) {
    _services.AuthenticatedListeners.ListenForever([this] { CheckAchievements(); });
    // The player may have already been signed in during the start.
    CheckAchievements();
  }
  // Called at once, so the start doesn't wait for the reports.
  callback();
}

void AchievementService::UnlockAchievement(const std::string& id, std::function<void(bool)> callback) {
  _services.Platform().ReportProgress(id, 100,
                                      [callback = std::move(callback)](const OnlineAnswer<bool>& answer) {
                                        SafeInvoke(callback, static_cast<bool>(answer));
                                      });
}

std::vector<std::string> AchievementService::FindEarned(int highestLevel, int completedGates) {
  std::vector<std::string> earned;
  // Level 9 earns nothing yet, level 10 does.
  if (highestLevel > 9) earned.push_back(LevelTen);
  // Stops at the end of Gates, so a map may have more gates than there are achievements: 2
  // completed gates give "gate-1" and "gate-2", 6 give just the four.
  for (int i = 0; i < completedGates && i < static_cast<int>(std::size(Gates)); ++i)
    earned.push_back(Gates[i]);
  return earned;
}

std::vector<std::string> AchievementService::FindOnTheRoad(const UniverseProfile& road) {
  int levels = 0, gates = 0;
  for (const auto& world : road.Worlds) {
    // Every node that isn't a gate counts as a level. A map with 30 levels and 3 gates yields
    // "level-10" and the first three gates.
    for (const auto& node : world->Nodes) ++(dynamic_cast<GateNodeProfile*>(node.get()) ? gates : levels);
  }
  return FindEarned(levels, gates);
}

void AchievementService::CheckAchievements() {
  const auto progress =
      _services.IsLoggedIn() ? _player.UniverseProgressModule.GetMainSagaMapProgressProfile() : nullptr;
  if (!progress) return;
  // Reports all earned achievements each time, as nothing here remembers earlier reports.
  for (const std::string& id :
       FindEarned(progress->GetHighestAchievedLevelNumber(), progress->GetGatesCompleted())) {
    UnlockAchievement(id);
    logger.Info("Unlocked Achievement: {}", id);
  }
  _services.Platform().ReportScore(progress->GetTotalCompletedStars(), GooglePlayService::StarsLeaderboard,
                                   nullptr);
}
