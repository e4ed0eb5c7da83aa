#include "services/online/AuthenticationService.h"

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
#include "services/online/GameSparksService.h"
#include "services/online/ISocialSession.h"
#include "services/online/OnlineOfflineManager.h"
#include "services/online/PlayerInitializer.h"

namespace {

const Logger logger("AuthenticationService");

bool IsSocialLoggedIn() {
  const auto* social = Services::Get<ISocialSession>();
  return social && social->SdkIsLoggedIn();
}

void LogSocialOut() {
  if (auto* social = Services::Get<ISocialSession>()) social->Logout();
}

/// What was done in the old account is brought there while that is still possible.
void LeaveAccount(std::function<void()> next) {
  auto* sync = Services::Get<OnlineOfflineManager>();
  if (!sync) return next();
  sync->SyncBeforeSwitching(std::move(next));
}

void InitializePlayer(std::function<void()> callback) {
  auto* initializer = Services::Get<PlayerInitializer>();
  if (!initializer) return SafeInvoke(callback);
  initializer->InitFlow(std::move(callback));
}

}  // namespace

void AuthenticationService::AsyncInitialize(Action callback) {
  if (!_backEnd.Available()) {
    // Tried all the same: the log-in follows when the service comes back.
    IsInitialized = true;
    return SafeInvoke(callback);
  }
  logger.Trace("Authenticating User");
  Login([this, callback = std::move(callback)] {
    IsInitialized = true;
    SafeInvoke(callback);
  });
}

void AuthenticationService::Login(Action callback) {
  if (IsSocialLoggedIn()) return FacebookLogin(std::move(callback));
  if (_account.HasCredentials()) return CredentialsLogin(std::move(callback));
  DeviceLogin(std::move(callback));
}

void AuthenticationService::FacebookLogin(Action callback) {
  _backEnd.ConnectAccountToFacebook(Services::Get<ISocialSession>()->AccessToken(), callback,
                                    [this, callback](const OnlineError& error) {
                                      logger.Error("{}", error.Text);
                                      if (CheckForClientUpdateRequired(error)) return;
                                      // No answer doesn't mean that the session is over.
                                      if (!error.MayHaveArrived) LogSocialOut();
                                      CredentialsLogin(callback);
                                    });
}

void AuthenticationService::CredentialsLogin(Action callback) {
  _backEnd.LoginWithCredentials(callback, [this, callback](const std::string& error) {
    logger.Error("{}", error);
    if (CheckForClientUpdateRequired(error) || CheckForBadCredentials(error, callback)) return;
    SafeInvoke(callback);
  });
}

void AuthenticationService::DeviceLogin(Action callback) {
  _backEnd.LoginWithDevice(callback, [this, callback](const std::string& error) {
    logger.Error("{}", error);
    if (!CheckForClientUpdateRequired(error)) SafeInvoke(callback);
  });
}

bool AuthenticationService::CheckForClientUpdateRequired(const std::string& error) {
  if (error != ClientUpdateRequiredError) return false;
  if (Engine::Exists()) Engine::Current().GetPreferences().Delete(GameSparksService::OverrideVersionKey);
  SafeInvoke(OpenForcedUpdateAvailablePopup);
  return true;
}

bool AuthenticationService::CheckForBadCredentials(const std::string& error, const Action& callback) {
  if (error != BadCredentialsError) return false;
  _account.AccountData.GameSparksCredentials = {};
  DeviceLogin(callback);
  return true;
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
  LeaveAccount([=, this] {
    _backEnd.ConnectAccountToFacebook(
        Services::Get<ISocialSession>()->AccessToken(),
        [this, callback, before = _backEnd.UserId()] { FacebookConnectCallback(before, callback); },
        [callback](const std::string& error) {
          const std::string message = "error connecting to Facebook err=" + error;
          logger.Error("{}", message);
          LogSocialOut();
          callback(false, message);
        });
  });
}

void AuthenticationService::FacebookConnectCallback(const std::string& userBefore,
                                                    const ResultAction& callback) {
  if (!_backEnd.IsLoggedIn()) {
    logger.Error("not logged into GameSparks");
    return callback(false, "not logged into GameSparks");
  }
  const auto place = [=, this](const std::shared_ptr<PlayerData>& player, const std::optional<std::string>&) {
    const std::string user = _backEnd.UserId();
    const auto* social = Services::Get<ISocialSession>();
    const std::string socialId = social ? social->UserId() : "";
    const bool isSameAccount = userBefore == user;
    if (isSameAccount) {
      _account.AccountData.DeviceCredentials = {};
      _account.Save(false);
    }
    if (!player) {
      const std::string message =
          fmt::format("missing remote player data. copying from local instead. remote={0} local={1}", user,
                      _account.PlayerData->gameSparksId.value_or(""));
      // Whoever connects before their first synchronisation has none yet.
      isSameAccount ? logger.Warn("{}", message) : logger.Error("{}", message);
      _account.PlayerData->facebookId = socialId;
      _account.SetGameSparksId(user);
      return callback(true, message);
    }
    if (isSameAccount) {
      // What was played since the last synchronisation is only here, and goes up with the next one.
      _account.PlayerData->facebookId = socialId;
    } else {
      player->facebookId = socialId;
      _account.SwitchPlayer(player, nullptr);
    }
    InitializePlayer([callback] { callback(true, ""); });
  };
  _backEnd.LoadPlayer(place, [callback](const std::string& error) {
    LogSocialOut();
    callback(false, error);
  });
}

void AuthenticationService::DisconnectFacebook(Action onEnd) {
  const Action callback = UntilSwitched(std::move(onEnd));
  if (!_backEnd.IsLoggedIn()) {
    logger.Error("not logged into GameSparks");
    return ThreadUtil::ExecuteOnMainThread([callback] { SafeInvoke(callback); });
  }
  const std::string user = _backEnd.UserId();
  const auto fail = [=, this, known = _account.AccountData.GameSparksCredentials,
                     ofDevice = _account.AccountData.DeviceCredentials](const std::string& error) {
    logger.Error("DisconnectFacebook failed trying to log in with fallback credentials err={0}", error);
    // Nothing else: the queues and records went on meanwhile.
    _account.AccountData.GameSparksCredentials = known;
    _account.AccountData.DeviceCredentials = ofDevice;
    if (_backEnd.UserId() != user) _backEnd.ResetUser();
    SafeInvoke(ShowNoInternetPopup);
    SafeInvoke(callback);
  };
  const auto place = [=, this](const std::shared_ptr<PlayerData>& player, const std::optional<std::string>&) {
    if (player) {
      _account.SwitchPlayer(player, nullptr);
    } else {
      _account.NewPlayer();
    }
    InitializePlayer(callback);
  };
  const auto load = [=, this] {
    AnalyticsEventService::Send(KQAnalyticsEventOptions::FacebookLogout);
    LogSocialOut();
    _backEnd.LoadPlayer(place, fail);
  };
  LeaveAccount([=, this] {
    _account.AccountData.GameSparksCredentials = _account.AccountData.DeviceCredentials;
    if (_account.HasCredentials()) {
      _backEnd.LoginWithCredentials(load, fail);
    } else {
      _backEnd.LoginWithDevice(load, fail);
    }
  });
}
