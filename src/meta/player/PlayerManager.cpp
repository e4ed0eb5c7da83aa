/*
 * Creates the modules that share one account and runs the player's start-up steps on its document.
 * Start-up settles a level that was interrupted in the last run, gives back boosters, makes sure
 * that the document has an id, and then notifies the listeners. The in-session flag and the
 * boosters taken along are kept in the account's playthrough data, and their order of use decides
 * what an interrupted level costs.
 */
#include "meta/player/PlayerManager.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlaythroughData.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/RewardIds.h"

namespace {
const Logger logger("PlayerManager");
}

// Members are initialised in the order of their declaration, so TimedRewards must stay above
// Lives, whose constructor takes a reference to it.
struct PlayerManager::Modules {
  explicit Modules(IPlayerAccount& account)
      : TimedRewards(account),
        Wallet(account),
        Lives(account, TimedRewards),
        Progress(account),
        Boosters(account),
        Fragments(account) {}
  ::TimedRewardInventoryModule TimedRewards;
  ::WalletModule Wallet;
  ::LivesModule Lives;
  ::UniverseProgressModule Progress;
  ::BoosterInventoryModule Boosters;
  DiamondFragmentInventoryModule Fragments;
};

// Defined here because the header only declares Modules, and unique_ptr needs the complete type to
// delete it.
PlayerManager::~PlayerManager() = default;
// The references bind to objects inside _modules, which works because the class declares _modules
// before them.
PlayerManager::PlayerManager(IPlayerAccount& account)
    : _modules(std::make_unique<Modules>(account)),
      TimedRewardInventoryModule(_modules->TimedRewards),
      WalletModule(_modules->Wallet),
      LivesModule(_modules->Lives),
      UniverseProgressModule(_modules->Progress),
      BoosterInventoryModule(_modules->Boosters),
      DiamondFragmentsModule(_modules->Fragments),
      _account(account),
      _livesTimer(1, [this] { LivesModule.CalculateTimeRemaining(); }) {
  // PlayerData() dereferences the account's document without a check, so there has to be one from
  // the start.
  _account.SetPlayerData(std::make_shared<::PlayerData>());
}

void PlayerManager::AsyncInitialize(std::function<void()> callback) {
  // Registered before the notification at the end of this method, so start-up itself also checks
  // for unlocks.
  _progressListener = SomethingAboutThePlayerChangedListeners.Listen(
      [this] { UniverseProgressModule.CheckForIncrementUnlocked(); });
  // Must run before GiveBackUnused. If a move was made, this clears BoostersTakenAlong, so used
  // boosters are not returned; if not, the list is left for the next call.
  CheckForPreviouslyInSessionLifeDeduction();
  BoosterInventoryModule.GiveBackUnused();
  if (_account.IsTempPlayer()) {
    // A missing id and an empty one are treated alike below, but for temporary players neither is
    // checked.
    _account.NewPlayer();
  } else if (PlayerData().gameSparksId.value_or("").empty()) {
    constexpr const char* Problem = "Gamesparks Id was empty";
    PlayerData().gameSparksId = "offline";
    logger.Error("{}", Problem);
    AnalyticsEventService::Send(KQAnalyticsEventOptions::Error,
                                {{BaseAnalytics::Parameters::ErrorCode, Problem}});
  }
  NotifyListenersSomethingAboutThePlayerChanged();
  SafeInvoke(callback);
}

std::shared_ptr<PlayerData> PlayerManager::NewPlayer(const std::string& userId) const {
  auto player = std::make_shared<::PlayerData>();
  player->gameSparksId = userId;
  player->QuillbayId = MakeGuid();
  // Set before the payment is added, so that the "start" record shows the same 50 coins as the
  // balance.
  player->CoinBalance = 50;
  // Counts once if the device's account has a player already, for example after a deletion on this device.
  player->LiveOpsData.Payments.AddPayment("start", {{RewardIds::Coin, player->CoinBalance}});
  player->Lives = LivesModule::GenerationMax;
  player->BoosterInventory = GetDefaultBoosters();
  // Takes the new document as an argument, since it does not belong to the account yet.
  UniverseProgressModule.InitUniverseProgresses(*player);
  return player;
}

OrderedMap<std::string, int32_t> PlayerManager::GetDefaultBoosters() {
  OrderedMap<std::string, int32_t> none;
  for (const std::string& id : BoosterOptions::Available()) none.Set(id, 0);
  return none;
}

void PlayerManager::SavePlayerInSession(bool playerIsInSession) {
  auto& plays = Services::Need<PlaythroughManager>();
  // Read before the flag is overwritten. Only a change from true to false ends a level; saving
  // false twice leaves the boosters alone.
  const bool hasEnded = plays.LoadPlayerInSession() && !playerIsInSession;
  plays.SavePlayerInSession(playerIsInSession);
  // The boosters are used up when a level with a move ends.
  if (hasEnded) _account.GetPlaythroughData().BoostersTakenAlong.clear();
}

void PlayerManager::CheckForPreviouslyInSessionLifeDeduction() {
  if (!Services::Need<PlaythroughManager>().LoadPlayerInSession()) return;
  // Cleared before the early returns below, so one interrupted level is settled once, whether or
  // not it costs a life.
  SavePlayerInSession(false);
  const int64_t elapsed =
      TimeUtils::GetTimeNowInMilliseconds() - Services::Need<ClientSessionData>().PreviousSessionClientTime;
  // After a long absence the life is not taken, since the timer would have restored it by now.
  if (elapsed >= LivesModule::LivesTimerMaxTimeInMiliSeconds && LivesModule.HasMaxLives()) return;
  if (!LivesModule.HasLives(1)) return;
  LivesModule.LoseLife();
  logger.Info("Player Was in Level Session and made a move when quit - deducting a life.");
}

void PlayerManager::Debug_ClearAllTutorialProgress() {
  PlayerData().TutorialProgress.Clear();
  PlayerData().OtherTutorialProgressData = TutorialProgressPlayerData();
}
