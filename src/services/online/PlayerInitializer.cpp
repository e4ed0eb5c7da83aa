#include "services/online/PlayerInitializer.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "services/online/GameSparksService.h"

namespace {
const Logger logger("PlayerInitializer");
}

void PlayerInitializer::InitFlow(std::function<void()> callback) {
  if (!_backEnd.IsLoggedIn()) return SafeInvoke(callback);
  InitOnlinePlayer(std::move(callback));
}

void PlayerInitializer::InitOnlinePlayer(std::function<void()> callback) {
  AsyncSeries series("InitOnlinePlayer");
  series.Add("VerifyPlayer", [this](AsyncSeries::Callback done) { VerifyPlayer(std::move(done)); });
  for (const char* step :
       {"GDPRManager::Consent", "InboxService::Sync", "FacebookService::SyncFacebookExtended",
        "PlayerFriendsManager::RefreshFriendsData"}) {
    if (const AsyncSeries::Step* made = Steps.All().Find(step)) series.Add(step, *made);
  }
  series.Add("SaveLocalPlayer", [this] { _account.Save(false); });
  series.Run(std::move(callback));
}

void PlayerInitializer::VerifyPlayer(std::function<void()> callback) {
  if (_account.PlayerData->gameSparksId == _backEnd.UserId()) return SafeInvoke(callback);
  if (_account.IsOfflinePlayer()) {
    _account.SetGameSparksId(_backEnd.UserId());
    return SafeInvoke(callback);
  }
  _backEnd.LoadPlayer(
      [this, callback](std::shared_ptr<PlayerData> player, const std::optional<std::string>&) {
        _account.RemotePlayerData = std::move(player);
        HandleMismatchingLocalData();
        SafeInvoke(callback);
      },
      [this, callback](const std::string&) {
        // Nothing is known of the account, so nothing is replaced: the next synchronisation asks again.
        if (_account.RemotePlayerData) HandleMismatchingLocalData();
        SafeInvoke(callback);
      });
}

void PlayerInitializer::HandleMismatchingLocalData() {
  if (!_backEnd.IsLoggedIn()) return;
  const std::string user = _backEnd.UserId();
  PlayerDelta left;
  left.Id = _account.PlayerData->gameSparksId.value_or("");
  left.Cached = _account.CachedPlayerData;
  const auto known = std::exchange(_account.AccountData.AccountElsewhere, std::optional(left));
  if (!_account.RemotePlayerData) {
    logger.Error(
        "Choose Player Data Failed: gamesparks ids do not match and no remote data for server gamesparks id "
        "exists.");
    // From now on it is this account's.
    return _account.SetGameSparksId(user);
  }
  if (known && known->Cached && known->Id == user &&
      _account.RemotePlayerData->QuillbayId == _account.PlayerData->QuillbayId) {
    // Back again: what was done since goes there with the next synchronisation.
    _account.CachedPlayerData = known->Cached;
    return _account.SetGameSparksId(user);
  }
  logger.Error(
      "Choose Player Data Failed: Local Data was for a different account, switching to remote data.");
  _account.SwitchPlayer(_account.RemotePlayerData->Copy(), nullptr);
}
