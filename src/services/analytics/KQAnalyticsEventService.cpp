/*
 * Supplies the parameters that accompany the game's events and loads the profile that routes them.
 * On the player's thread the parameters are read afresh and cached, while other threads receive
 * the cached copy. That copy is therefore as old as the last event from the player's thread, and
 * empty if there was none.
 */
#include "services/analytics/KQAnalyticsEventService.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/threading/TaskQueue.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"

using Parameters = KQAnalyticsParameterOptions;

namespace {
const Logger logger("KQAnalyticsEventService");
}

// Static, because the constructor calls it for the base class's argument, before this object
// exists.
AnalyticsEventServiceProfile KQAnalyticsEventService::LoadProfile() {
  const auto text = KQProfileLoader::Shared()->Load(EventServiceProfileName, EventServiceProfilePath);
  const auto profile = text ? ProfileParser::ImportProfile<AnalyticsEventServiceProfile>(*text) : nullptr;
  if (profile) return *profile;
  logger.Error("the routing of analytics events is missing");
  return {};
}

AnalyticsParameters KQAnalyticsEventService::EnsureStandardParametersAreIncluded() {
  // If nobody listens to the task queue, any thread may read the player.
  const bool isPlayerOurs = !TaskQueue::IsAnyoneListening() || TaskQueue::IsMainThread();
  // Gathered before locking: the mutex isn't recursive, so an event sent by this call would
  // otherwise block itself.
  AnalyticsParameters now = isPlayerOurs ? GetStandardParameters() : AnalyticsParameters();
  std::lock_guard lock(_lock);
  if (isPlayerOurs) _last = std::move(now);
  return _last;
}

// Returns no parameters until the application context is initialized. After that, coins, lives and
// both map positions are included, and the level's parameters only during a started playthrough.
AnalyticsParameters KQAnalyticsEventService::GetStandardParameters() {
  const auto* context = ApplicationContext::Instance();
  if (!context || !context->IsInitialized()) return {};
  const PlayerManager& player = Services::Need<PlayerManager>();
  AnalyticsParameters data{{Parameters::BalanceCoins, player.WalletModule.GetCoins()},
                           {Parameters::BalanceLives, player.LivesModule.GetLives()}};
  if (DeviceInfo::IsDeveloperBuild) data.Set(Parameters::UsesDebug, "Debug");

  // Both positions start as a formatted 0, which stays if the map progress is missing or the game
  // isn't ready yet.
  std::string completed = NormalNumberFormatter::DisplayInt(0, "n0"), played = completed;
  const auto saga = player.UniverseProgressModule.GetMainSagaMapProgressProfile();
  if (saga && ApplicationContext::IsGameReady()) {
    completed = saga->GetAnalyticsNumberForHighestAchievedNode();
    played = saga->GetAnalyticsNumberForHighestPlayedNode(player.PlayerData().History.Game);
  }
  data.Set(Parameters::LevelMaxCompleted, completed);
  data.Set(Parameters::LevelMaxPlayed, played);

  const auto level = Services::Need<PlaythroughManager>().GetStartedPlaythrough();
  if (!level) return data;
  // The location decides which of two parameters receives the level number, so shop levels and map
  // levels stay apart.
  const bool isShop = level->Location.find("shop") != std::string::npos;
  // Leaves out empty values instead of sending them as empty text.
  const auto add = [&data](const char* key, const std::string& value) {
    if (!value.empty()) data.Set(key, value);
  };
  add(isShop ? Parameters::ShopNumberCurrentlyAttempting : Parameters::LevelNumberCurrentlyAttempting,
      level->LevelNumber);
  add(Parameters::LevelVersionCurrentlyAttempting, level->LevelVersion);
  add(Parameters::PlaythroughCurrentlyAttempting, level->PlaythroughId);
  return data;
}
