#include "services/online/AuthenticationService.h"

#include <utility>

#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/account/AccountManager.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/player/PlayerData.h"
#include "sdk/backend/BackEnd.h"
#include "service/EmbeddedService.h"
#include "services/online/GameSparksService.h"
#include "services/online/ISocialSession.h"
#include "services/online/OnlineOfflineManager.h"
#include "services/online/PlayerInitializer.h"

namespace {

const Logger logger("AuthenticationService");

bool IsSocialLoggedIn() {
  return Services::Need<ISocialSession>().SdkIsLoggedIn();
}

void LogSocialOut() {
  Services::Need<ISocialSession>().Logout();
}

constexpr const char* UnsentError = "the server doesn't know yet all that was done in this account";

/// Sends pending changes to the old account while it is still available.
void LeaveAccount(std::function<void(bool isAllThere)> next) {
  Services::Need<OnlineOfflineManager>().SyncBeforeSwitching(std::move(next));
}

/// Returns null if there is no readable document.
std::shared_ptr<PlayerData> ReadEarlierGame(const std::string& document) {
  auto player = document.empty() ? nullptr : JsonHelper::DeserializeObject<PlayerData>(document);
  if (player) PlayerDataMigration::MigrateToCurrent(*player);
  return player;
}

void InitializePlayer(std::function<void()> callback) {
  Services::Need<PlayerInitializer>().InitFlow(std::move(callback));
}

}  // namespace

AuthenticationService::AuthenticationService(AccountManager& account, GameSparksService& backEnd)
    : _account(account), _backEnd(backEnd) {
  _account.FindEarlierGame = [this] { return FindEarlierGame(""); };
}

AuthenticationService::~AuthenticationService() {
  _account.FindEarlierGame = nullptr;
}

void AuthenticationService::AsyncInitialize(Action callback) {
  if (!_backEnd.Available()) {
    // Counts as initialised, because the log-in will follow when the service is available again.
    IsInitialized = true;
    return SafeInvoke(callback);
  }
  logger.Trace("Authenticating User");
  Login([this, callback = std::move(callback)] {
    IsInitialized = true;
    SafeInvoke(callback);
    if (!_backEnd.IsLoggedIn()) return;
    IsUpdateRequired = false;
    SafeInvoke(std::exchange(_refusedStart, nullptr));
  });
}

void AuthenticationService::Login(Action callback) {
  if (_isPlayerDeleted) return SafeInvoke(callback);
  IsSocialLoggedIn() ? FacebookLogin(std::move(callback)) : CredentialsLogin(std::move(callback));
}

void AuthenticationService::FacebookLogin(Action callback) {
  // Prevents a switch to another account, which may have been linked to the social network's user on another
  // device.
  const std::string account =
      _account.IsOfflinePlayer() ? "" : _account.PlayerData->gameSparksId.value_or("");
  _backEnd.ConnectAccountToFacebook(Services::Need<ISocialSession>().AccessToken(), account, false, callback,
                                    [this, callback](const OnlineError& error) {
                                      logger.Error("{}", error.Text);
                                      if (CheckForClientUpdateRequired(error, callback)) return;
                                      // A missing response doesn't mean that the session is invalid.
                                      if (!error.MayHaveArrived) LogSocialOut();
                                      CredentialsLogin(callback);
                                    });
}

void AuthenticationService::CredentialsLogin(Action callback) {
  if (!_account.HasCredentials()) return DeviceLogin(std::move(callback));
  // Log-ins can overlap, so the device may have another player when the answer arrives.
  const std::string user = _account.GetCredentials().Username.value_or("");
  _backEnd.LoginWithCredentials(callback, [this, callback, user](const std::string& error) {
    if (error == BackEnd::LoggedOutError) return FollowLogOut(callback);
    logger.Error("{}", error);
    if (CheckForClientUpdateRequired(error, callback)) return;
    if (_account.PlayerData->gameSparksId == user && CheckForDeletedPlayer(error))
      return SafeInvoke(callback);
    if (!CheckForBadCredentials(error, callback)) SafeInvoke(callback);
  });
}

void AuthenticationService::DeviceLogin(Action callback) {
  _backEnd.LoginWithDevice(callback, [this, callback](const std::string& error) {
    logger.Error("{}", error);
    if (!CheckForClientUpdateRequired(error, callback)) SafeInvoke(callback);
  });
}

bool AuthenticationService::CheckForClientUpdateRequired(const std::string& error, const Action& callback) {
  if (error != ClientUpdateRequiredError) return false;
  IsUpdateRequired = true;
  if (!IsInitialized && !_refusedStart) _refusedStart = callback;
  if (Engine::Exists()) Engine::Current().GetPreferences().Delete(GameSparksService::OverrideVersionKey);
  SafeInvoke(OpenForcedUpdateAvailablePopup);
  return true;
}

bool AuthenticationService::CheckForDeletedPlayer(const std::string& error) {
  const std::optional<std::string> claimCode = BackEnd::ReadForgottenError(error);
  if (!claimCode || _isPlayerDeleted) return claimCode.has_value();
  logger.Warn("the player's data was deleted on another device");
  _isPlayerDeleted = true;
  _backEnd.ResetUser();
  SafeInvoke(OnPlayerDeleted, *claimCode);
  return true;
}

bool AuthenticationService::CheckForBadCredentials(const std::string& error, const Action& callback) {
  if (error != BadCredentialsError && !BackEnd::ReadForgottenError(error)) return false;
  // This server doesn't know the account. `PlayerInitializer` continues with its player in a new one.
  DeviceLogin(callback);
  return true;
}

// Switching accounts

std::shared_ptr<PlayerData> AuthenticationService::FindEarlierGame(const std::string& person) const {
  const OnlineStore& store = Services::Need<BackEnd>().Store();
  if (!store.IsOnServer()) return nullptr;
  try {
    auto player = ReadEarlierGame(EmbeddedService::ReadGame(store.Folder(), person));
    if (!player || player->QuillbayId == _account.PlayerData->QuillbayId) return nullptr;
    player->Revision = 0;
    return player;
  } catch (const std::exception& failure) {
    logger.Warn("an earlier game can't be read: {0}", failure.what());
    return nullptr;
  }
}

std::shared_ptr<PlayerData> AuthenticationService::FindEarlierGameOfPerson() const {
  const std::string name = Services::Need<ISocialSession>().UserName();
  return name.empty() ? nullptr : FindEarlierGame(name);
}

void AuthenticationService::TakeEarlierGame() {
  const OnlineStore& store = Services::Need<BackEnd>().Store();
  if (!store.IsOnServer() || _account.PlayerData->gameSparksId != _backEnd.UserId()) return;
  const std::string player = _account.PlayerData->QuillbayId.value_or("");
  try {
    const std::vector<std::string> copies = EmbeddedService::ReadCopies(store.Folder(), player);
    if (copies.empty()) return;
    for (const std::string& document : copies) {
      if (const auto copy = ReadEarlierGame(document)) _account.AddChanges(*copy);
    }
    // The server doesn't know the person. Otherwise the game would never return as the device's own.
    if (!IsSocialLoggedIn()) _account.PlayerData->facebookId = "";
    _account.SaveNow();
    if (!_account.IsSavingFailing()) EmbeddedService::ReleaseGame(store.Folder(), player);
  } catch (const std::exception& failure) {
    logger.Warn("progress without a server can't be read: {0}", failure.what());
  }
}

void AuthenticationService::FollowLogOut(const Action& callback) {
  logger.Warn("the server has logged this person out");
  // The open level's rewards belong to the person. The next log-in tries again.
  const bool isInLevel = IsLevelOpen && IsLevelOpen();
  if (isInLevel || IsSwitchingAccount()) return SafeInvoke(callback);
  SwitchToDeviceAccount(UntilSwitched(callback), false);
}

AuthenticationService::Origin AuthenticationService::GetOrigin() const {
  return {_backEnd.UserId(), _account.PlayerData->Copy()};
}

void AuthenticationService::GoBack(const Origin& origin) {
  // The next log-in uses the player's account again.
  if (_backEnd.UserId() != origin.User) _backEnd.ResetUser();
}

void AuthenticationService::ConnectToFacebook(ResultAction onEnd) {
  const ResultAction callback = UntilSwitched(std::move(onEnd));
  const char* problem = !_backEnd.IsLoggedIn() ? "ConnectToFacebook failed: not logged into GameSparks"
                        : !IsSocialLoggedIn()  ? "ConnectToFacebook failed: SDK is not logged into Facebook"
                                               : nullptr;
  if (problem) {
    logger.Error("{}", problem);
    // Otherwise the next log-in would add the device's game to the person's.
    LogSocialOut();
    return ThreadUtil::ExecuteOnMainThread([callback, problem] { callback(false, problem); });
  }
  LeaveAccount([=, this](bool isAllThere) {
    const auto fail = [callback](const std::string& error) {
      const std::string message = "error connecting to Facebook err=" + error;
      logger.Error("{}", message);
      LogSocialOut();
      callback(false, message);
    };
    if (!isAllThere) return fail(UnsentError);
    _backEnd.ConnectAccountToFacebook(
        Services::Need<ISocialSession>().AccessToken(), "", FindEarlierGameOfPerson() != nullptr,
        [this, callback, origin = GetOrigin()] { FacebookConnectCallback(origin, callback); }, fail);
  });
}

void AuthenticationService::FacebookConnectCallback(const Origin& origin, const ResultAction& callback) {
  if (!_backEnd.IsLoggedIn()) {
    logger.Error("not logged into GameSparks");
    return callback(false, "not logged into GameSparks");
  }
  const auto fail = [=, this](const std::string& error) {
    LogSocialOut();
    GoBack(origin);
    callback(false, error);
  };
  const auto place = [=, this](const std::shared_ptr<PlayerData>& player, const std::optional<std::string>&) {
    const std::string user = _backEnd.UserId();
    std::string message;
    if (origin.User != user) {
      // Changes since the last sync, such as rewards and payments, would be lost.
      if (!_account.PlayerData->IsEqual(origin.Player.get())) return fail(UnsentError);
      // The device may have the same player in another account, for example because the server has lost the
      // previous one. New people leave the previous person's player behind, who may not have logged out.
      if (!player) {
        _account.StartInAccount(FindEarlierGameOfPerson(), true);
      } else if (!_account.ContinueInAccount(user, player.get())) {
        // If the server's address changes, the device can't return to the previous account.
        _account.SwitchAccount(player, true);
      }
    } else if (!player) {
      // Before the first sync there is no document yet.
      message = fmt::format("missing remote player data. copying from local instead. remote={0} local={1}",
                            user, _account.PlayerData->gameSparksId.value_or(""));
      logger.Warn("{}", message);
    }
    _account.PlayerData->facebookId = Services::Need<ISocialSession>().UserId();
    // Otherwise a game that is killed soon would forget the log-in.
    _account.SaveNow();
    InitializePlayer([callback, message] { callback(true, message); });
  };
  _backEnd.Documents.LoadPlayer(place, fail);
}

void AuthenticationService::DisconnectFacebook(Action onEnd) {
  const Action callback = UntilSwitched(std::move(onEnd));
  if (!_backEnd.IsLoggedIn()) {
    logger.Error("not logged into GameSparks");
    return ThreadUtil::ExecuteOnMainThread([callback] { SafeInvoke(callback); });
  }
  LeaveAccount([=, this](bool isAllThere) {
    if (isAllThere) return SwitchToDeviceAccount(callback, true);
    logger.Error("{}", UnsentError);
    const bool isRefused = Services::Need<OnlineOfflineManager>().IsRefused();
    SafeInvoke(isRefused ? ShowRefusedPopup : ShowNoInternetPopup);
    SafeInvoke(callback);
  });
}

void AuthenticationService::SwitchToDeviceAccount(const Action& callback, bool isAsked) {
  const Origin origin = GetOrigin();
  const auto fail = [=, this](const std::string& error) {
    logger.Error("DisconnectFacebook failed trying to log in with fallback credentials err={0}", error);
    GoBack(origin);
    if (isAsked) SafeInvoke(ShowNoInternetPopup);
    SafeInvoke(callback);
  };
  const auto place = [=, this](const std::shared_ptr<PlayerData>& player, const std::optional<std::string>&) {
    if (isAsked && !_account.PlayerData->IsEqual(origin.Player.get())) return fail(UnsentError);
    player ? _account.SwitchAccount(player, !isAsked)
           : _account.StartInAccount(_account.TakeOwnGame(), !isAsked);
    // In this order, so that a game that is killed never opens the person's game without a log-in.
    _account.SaveNow();
    LogSocialOut();
    InitializePlayer(callback);
    if (!isAsked) SafeInvoke(ShowLoggedOutPopup);
  };
  _backEnd.LoginWithDevice(
      [=, this] {
        if (isAsked) AnalyticsEventService::Send(KQAnalyticsEventOptions::FacebookLogout);
        _backEnd.Documents.LoadPlayer(place, fail);
      },
      fail);
}
