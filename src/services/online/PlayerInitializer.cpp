/*
 * Brings the local player in line with the account after a log-in and then runs the steps of other
 * modules. VerifyPlayer comes first, so that those steps meet a player that was already checked,
 * and the account is saved at the end. If the ids differ, the account's document is loaded, and
 * HandleMismatchingLocalData either continues with the local player or switches to the remote one.
 */
#include "services/online/PlayerInitializer.h"

#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "services/online/Answers.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksService.h"

namespace {
const Logger logger("PlayerInitializer");
}

void PlayerInitializer::InitFlow(std::function<void()> callback) {
  // Without a log-in no step runs, and the callback is called directly.
  if (!_backEnd.IsLoggedIn()) return SafeInvoke(callback);
  InitOnlinePlayer(std::move(callback));
}

void PlayerInitializer::InitOnlinePlayer(std::function<void()> callback) {
  AsyncSeries series("InitOnlinePlayer");
  series.Add("VerifyPlayer", [this](AsyncSeries::Callback done) { VerifyPlayer(std::move(done)); });
  // Takes no callback, so the series doesn't wait for the answers to its requests.
  series.Add("CheckReplacedPlayers", [this] { CheckReplacedPlayers(); });
  // This list sets the order, whatever the order in which modules added their steps. Names that
  // nobody added are skipped.
  for (const char* step :
       {"GDPRManager::Consent", "SocialNetwork::JoinCircle", "InboxService::Sync",
        "FacebookService::SyncFacebookExtended", "PlayerFriendsManager::RefreshFriendsData",
        "GooglePlayService::AuthenticateAgain"}) {
    if (const AsyncSeries::Step* made = Steps.All().Find(step)) series.Add(step, *made);
  }
  series.Add("SaveLocalPlayer", [this] { _account.Save(false); });
  series.Run(std::move(callback));
}

void PlayerInitializer::VerifyPlayer(std::function<void()> onEnd) {
  // Each path through VerifyPlayer ends here, so TakeEarlierGame runs before the caller goes on,
  // even after a failed load.
  const auto end = [onEnd = std::move(onEnd)] {
    Services::Need<AuthenticationService>().TakeEarlierGame();
    SafeInvoke(onEnd);
  };
  if (_account.PlayerData->gameSparksId == _backEnd.UserId()) return end();
  // A player who was offline so far belongs to no account and simply gets the id of this one.
  // Nothing is loaded.
  if (_account.IsOfflinePlayer()) {
    _account.SetGameSparksId(_backEnd.UserId());
    return end();
  }
  _backEnd.Documents.LoadPlayer(
      [this, end](std::shared_ptr<PlayerData> player, const std::optional<std::string>&) {
        _account.RemotePlayerData = std::move(player);
        HandleMismatchingLocalData();
        end();
      },
      [this, end](const std::string&) {
        // If no earlier version of the account's document is known, nothing is replaced, and the next sync
        // checks again.
        if (_account.RemotePlayerData) HandleMismatchingLocalData();
        end();
      });
}

void PlayerInitializer::HandleMismatchingLocalData() {
  // The log-in may have ended while the document was loading.
  if (!_backEnd.IsLoggedIn()) return;
  if (!_account.RemotePlayerData) {
    logger.Error(
        "Choose Player Data Failed: gamesparks ids do not match and no remote data for server gamesparks id "
        "exists.");
  }
  // True means that the local player goes on in this account, so nothing is switched.
  if (_account.ContinueInAccount(_backEnd.UserId(), _account.RemotePlayerData.get())) return;
  logger.Error(
      "Choose Player Data Failed: Local Data was for a different account, switching to remote data.");
  _account.SwitchAccount(_account.RemotePlayerData->Copy(), true);
}

void PlayerInitializer::CheckReplacedPlayers() {
  for (const ReplacedPlayer& replaced : _account.ReplacedPlayers.Players) {
    const GameSparksCredentials& known = replaced.Credentials;
    // Another server knows nothing about the account, and must not get the password.
    if (known.Username.value_or("").empty() || known.Server != HttpClient::OwnServer.Id()) continue;
    BackEndRequest request("IsAccountDeleted");
    request.Data = {{"userName", *known.Username}, {"password", known.Password.value_or("")}};
    // Copies the id, because the list may have changed by the time the answer arrives.
    const auto forget = [this, id = replaced.Id](const BackEndResponse& response) {
      const bool* isDeleted = FindIn<bool>(*response.Data, "isDeleted");
      // A missing flag counts as not deleted, so data is dropped only after an explicit yes.
      if (!isDeleted || !*isDeleted) return;
      logger.Warn("the data of an earlier player of this device was deleted on another one");
      _account.ForgetReplacedPlayer(id);
    };
    // A failed request forgets nobody, so the question is asked again after the next log-in.
    GSTypedRequestExt::SafeSend(request, forget, [](const BackEndResponse& response) {
      logger.Info("asked later whether a replaced player was deleted: {}", response.ErrorText());
    });
  }
}
