#include "services/online/AuthenticationService.h"

#include <utility>

#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "sdk/backend/BackEnd.h"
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

void InitializePlayer(std::function<void()> callback) {
  Services::Need<PlayerInitializer>().InitFlow(std::move(callback));
}

}  // namespace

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
  if (IsSocialLoggedIn()) return FacebookLogin(std::move(callback));
  if (_account.HasCredentials()) return CredentialsLogin(std::move(callback));
  DeviceLogin(std::move(callback));
}

void AuthenticationService::FacebookLogin(Action callback) {
  // Prevents a switch to another account, which may have been linked to the social network's user on another
  // device.
  const std::string account =
      _account.IsOfflinePlayer() ? "" : _account.PlayerData->gameSparksId.value_or("");
  _backEnd.ConnectAccountToFacebook(Services::Need<ISocialSession>().AccessToken(), account, callback,
                                    [this, callback](const OnlineError& error) {
                                      logger.Error("{}", error.Text);
                                      if (CheckForClientUpdateRequired(error, callback)) return;
                                      // A missing response doesn't mean that the session is invalid.
                                      if (!error.MayHaveArrived) LogSocialOut();
                                      CredentialsLogin(callback);
                                    });
}

void AuthenticationService::CredentialsLogin(Action callback) {
  // Log-ins can overlap, so another one may have replaced the credentials when the answer arrives.
  const std::string user = _account.AccountData.GameSparksCredentials.Username.value_or("");
  _backEnd.LoginWithCredentials(callback, [this, callback, user](const std::string& error) {
    logger.Error("{}", error);
    if (CheckForClientUpdateRequired(error, callback)) return;
    // After an interrupted switch, the credentials may belong to another account than the player's.
    if (_account.PlayerData->gameSparksId == user) {
      // The deleted player was a guest on this device, whose own player stays.
      const std::string own = _account.AccountData.DeviceCredentials.Username.value_or("");
      if (BackEnd::ReadForgottenError(error) && !own.empty() && own != user) {
        if (IsSwitchingAccount()) return SafeInvoke(callback);
        _account.AccountData.PendingTransaction.reset();
        return SwitchToDeviceAccount(UntilSwitched(callback), true);
      }
      if (CheckForDeletedPlayer(error)) return SafeInvoke(callback);
    }
    if (CheckForBadCredentials(error, callback)) return;
    SafeInvoke(callback);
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

bool AuthenticationService::IsAccountGone(const std::string& error) {
  return error == BadCredentialsError || BackEnd::ReadForgottenError(error);
}

bool AuthenticationService::CheckForBadCredentials(const std::string& error, const Action& callback) {
  if (!IsAccountGone(error)) return false;
  AccountData& account = _account.AccountData;
  const GameSparksCredentials& refused = account.GameSparksCredentials;
  if (refused.Username == _account.PlayerData->gameSparksId) account.FormerCredentials = refused;
  account.GameSparksCredentials = account.DeviceCredentials = {};
  DeviceLogin(callback);
  return true;
}

// Switching accounts

AuthenticationService::Origin AuthenticationService::GetOrigin() const {
  return {_backEnd.UserId(), _account.AccountData.GameSparksCredentials,
          _account.AccountData.DeviceCredentials, _account.PlayerData->Copy()};
}

void AuthenticationService::GoBack(const Origin& origin) {
  // Restores only the credentials, since other data of the account may have changed meanwhile.
  _account.AccountData.GameSparksCredentials = origin.Known;
  _account.AccountData.DeviceCredentials = origin.OfDevice;
  _account.Save(false);
  // The next log-in must use the old account.
  if (_backEnd.UserId() != origin.User) _backEnd.ResetUser();
}

void AuthenticationService::ConnectToFacebook(ResultAction onEnd) {
  const ResultAction callback = UntilSwitched(std::move(onEnd));
  const char* problem = !_backEnd.IsLoggedIn() ? "ConnectToFacebook failed: not logged into GameSparks"
                        : !IsSocialLoggedIn()  ? "ConnectToFacebook failed: SDK is not logged into Facebook"
                                               : nullptr;
  if (problem) {
    logger.Error("{}", problem);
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
        Services::Need<ISocialSession>().AccessToken(), "",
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
    const std::string socialId = Services::Need<ISocialSession>().UserId();
    const bool isSameAccount = origin.User == user;
    if (isSameAccount) {
      _account.AccountData.DeviceCredentials = {};
      _account.Save(false);
    }
    if (!player) {
      const std::string message =
          fmt::format("missing remote player data. copying from local instead. remote={0} local={1}", user,
                      _account.PlayerData->gameSparksId.value_or(""));
      // Before the first sync there is no document yet.
      isSameAccount ? logger.Warn("{}", message) : logger.Error("{}", message);
      _account.PlayerData->facebookId = socialId;
      _account.SetGameSparksId(user);
      return callback(true, message);
    }
    if (isSameAccount) {
      // Changes since the last sync are only stored here and will be sent with the next one.
      _account.PlayerData->facebookId = socialId;
    } else {
      // Changes since the last sync, such as rewards and payments, would be lost.
      if (!_account.PlayerData->IsEqual(origin.Player.get())) return fail(UnsentError);
      player->facebookId = socialId;
      // They are empty while the device's own account is connected. Another person can connect without a
      // log-out if the server has ended the session.
      GameSparksCredentials& own = _account.AccountData.DeviceCredentials;
      if (own.Username.value_or("").empty()) own = origin.Known;
      // The device may have the same player in another account, for example because the server has lost the
      // previous one.
      if (_account.ContinueInAccount(user, player.get())) {
        _account.PlayerData->facebookId = socialId;
      } else {
        _account.SwitchAccount(player);
      }
    }
    InitializePlayer([callback] { callback(true, ""); });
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
    if (isAllThere) return SwitchToDeviceAccount(callback);
    logger.Error("{}", UnsentError);
    SafeInvoke(ShowNoInternetPopup);
    SafeInvoke(callback);
  });
}

void AuthenticationService::SwitchToDeviceAccount(const Action& callback, bool isPlayerDeleted) {
  const Origin origin = GetOrigin();
  const auto fail = [=, this](const std::string& error) {
    logger.Error("DisconnectFacebook failed trying to log in with fallback credentials err={0}", error);
    GoBack(origin);
    SafeInvoke(ShowNoInternetPopup);
    SafeInvoke(callback);
  };
  const auto place = [=, this](const std::shared_ptr<PlayerData>& player, const std::optional<std::string>&) {
    if (!_account.PlayerData->IsEqual(origin.Player.get())) return fail(UnsentError);
    if (player) {
      _account.SwitchAccount(player);
      // After all devices were logged out, the device's own account is a copy that still names the person.
      if (_account.PlayerData->facebookId == origin.Player->facebookId) ForgetPerson();
    } else {
      _account.NewPlayer();
    }
    InitializePlayer(callback);
  };
  const auto load = [=, this] {
    if (_backEnd.UserId() == origin.User) return Unlink(callback, fail);
    AnalyticsEventService::Send(KQAnalyticsEventOptions::FacebookLogout);
    LogSocialOut();
    _backEnd.Documents.LoadPlayer(place, fail);
  };
  _account.AccountData.GameSparksCredentials = _account.AccountData.DeviceCredentials;
  if (_account.HasCredentials()) {
    _backEnd.LoginWithCredentials(load, [=, this](const std::string& error) {
      if (!IsAccountGone(error)) return fail(error);
      if (isPlayerDeleted && CheckForDeletedPlayer(error)) return SafeInvoke(callback);
      // The password was reset, or the device's own account was deleted on another device. In the second case
      // the device gets a new one.
      _account.AccountData.GameSparksCredentials = _account.AccountData.DeviceCredentials = {};
      _backEnd.LoginWithDevice(load, fail);
    });
  } else {
    _backEnd.LoginWithDevice(load, fail);
  }
}

void AuthenticationService::Unlink(Action callback, std::function<void(const std::string&)> fail) {
  const auto finish = [=, this] {
    AnalyticsEventService::Send(KQAnalyticsEventOptions::FacebookLogout);
    LogSocialOut();
    ForgetPerson();
    InitializePlayer(callback);
  };
  _backEnd.DisconnectAccountFromFacebook(finish, fail);
}

void AuthenticationService::ForgetPerson() {
  _account.PlayerData->facebookId = "";
  _account.PlayerData->FacebookShortName = "";
  _account.Save(false);
}
