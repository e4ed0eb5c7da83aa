/*
 * Manages the session with the back end: who is logged in, how to log in and when to try again.
 * Each kind of log-in builds its request and passes it to `LogIn`, which adds the common data.
 * After a success, the user, credentials and keywords are stored before the caller is called back.
 * `Setup` must have run for `Available` to be true, and `AsyncInitialize` starts the reports and
 * the timer that restores a lost log-in. The user id is guarded by a lock.
 */
#include "services/online/GameSparksService.h"

#include "context/ApplicationContext.h"
#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "sdk/backend/BackEnd.h"
#include "services/online/Answers.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksLogger.h"
#include "services/online/ISocialSession.h"
#include "services/online/KQDeviceAuthenticationRequest.h"
#include "services/online/PlayerInitializer.h"

namespace {

const Logger logger("GameSparksService");

using Debugging = KQConstants::Debugging;
using DataMap = AnyValue::Map;

constexpr int SecondsBetweenLogInChecks = 5;

// Takes the first of these keys that has a text. With "accessToken" = "expired" and "DETAILS" =
// "failed", the result is "expired". If none has one, the general error text is used.
std::string LogInError(const BackEndResponse& response) {
  for (const char* key : {"error", "accessToken", "DETAILS"}) {
    const std::string text = TextIn(response.Errors, key);
    if (!text.empty()) return text;
  }
  return response.ErrorText();
}

}  // namespace

GameSparksService::GameSparksService(AccountManager& account, BackEnd& backEnd,
                                     std::shared_ptr<BackgroundThreadRunner> asyncThread)
    : Documents(account, *this, std::move(asyncThread)),
      Reports(account, *this),
      _account(account),
      _backEnd(backEnd) {
  _account.GetServerUserId = [this] { return UserId(); };
}

GameSparksService::~GameSparksService() {
  // The function holds `this`, and the account may outlive the service.
  _account.GetServerUserId = nullptr;
}

void GameSparksService::Setup() {
  if (Debugging::IsUsingPersistantOption(Debugging::DisableGamesparks)) return;
  logger.Warn("using GameSparks environment={0}", DeviceInfo::GetServerEnvironmentName());
  _backEnd.IsDebug = Debugging::IsUsingPersistantOption(Debugging::EnableGamesparksDebug);
  _isSetUp = true;
}

void GameSparksService::AsyncInitialize(Action callback) {
  if (IsInitialized || Debugging::IsUsingPersistantOption(Debugging::DisableGamesparks)) {
    return SafeInvoke(callback);
  }
  // Set before the work is done, so a second call doesn't add another listener or restart the
  // timers. It calls back immediately, even if the first call is still waiting for the back end.
  IsInitialized = true;
  _updates = _backEnd.Store().Listen(BackEnd::PlayerUpdatedMessage, [this](const std::string&) {
    logger.Debug("the player was updated by another device");
    Documents.LoadPlayer(
        [this](std::shared_ptr<PlayerData> player, const auto&) { PlayerUpdatedEvent(std::move(player)); },
        nullptr);
  });
  Reports.Start();
  _authenticationTimer.emplace(SecondsBetweenLogInChecks, [this] { EnsureAuthenticated(); });
  // The start waits only for the first attempt to connect, not for a success: the listener below
  // ignores its argument, so the game also starts offline.
  if (_backEnd.Store().HasTried()) return SafeInvoke(callback);
  _availability = _backEnd.Store().AvailabilityChanged.Listen([this, callback](bool) {
    // Ends the subscription, so later changes of the availability don't continue the start again.
    _availability.Reset();
    SafeInvoke(callback);
  });
}

bool GameSparksService::Available() const {
  return _isSetUp && _backEnd.IsAvailable();
}

// The user id is set by the log-in's callback, not by the back end itself, so both are checked.
bool GameSparksService::IsLoggedIn() const {
  return _backEnd.IsAuthenticated() && !UserId().empty();
}

// Returns a copy made under the lock, which stays valid when the user changes.
std::string GameSparksService::UserId() const {
  std::lock_guard lock(_userLock);
  return _userId;
}

void GameSparksService::SetUser(const std::string& user) {
  std::lock_guard lock(_userLock);
  _userId = user;
}

// Doesn't trigger `GameSparksIdChangedEvent`. The next log-in does, even for the same user,
// because the id before it is empty.
void GameSparksService::ResetUser() {
  SetUser("");
  _backEnd.LogOut();
}

const KQConstants::GameSparksConstants::Env& GameSparksService::GetEnv() {
  // The environment's number is the index into the list, so both must keep the same order.
  return KQConstants::GameSparksConstants::Envs()[static_cast<size_t>(DeviceInfo::GetServerEnvironment())];
}

// A version stored in the preferences takes precedence: with "1.2.0" installed and "1.3.0" stored,
// the result is "1.3.0". Without an engine there are no preferences to read, and the build's own
// version is used.
std::string GameSparksService::GetVersionString() {
  std::string version = DeviceInfo::GetVersion();
  if (version == DeviceInfo::LocalDevelopmentVersion) version = KQConstants::DefaultVersion;
  return Engine::Exists() ? Engine::Current().GetPreferences().GetText(OverrideVersionKey, version) : version;
}

// Log-in

void GameSparksService::LoginWithDevice(Action callback, ErrorAction errorCallback) {
  logger.Info("Logging in using device");
  KQDeviceAuthenticationRequest request;
  LogIn(request, std::move(callback), std::move(errorCallback));
}

void GameSparksService::LoginWithCredentials(Action callback, ErrorAction errorCallback) {
  logger.Info("Logging in using Credentials");
  const GameSparksCredentials credentials = _account.GetCredentials();
  AuthenticationRequest request("AuthenticationRequest");
  request.Data.Set("userName", credentials.Username.value_or(""));
  request.Data.Set("password", credentials.Password.value_or(""));
  // A server that was restored from a backup may have to create the account again.
  request.Data.Set("deviceSecret", KQDeviceAuthenticationRequest::GetDeviceSecret());
  LogIn(request, std::move(callback), std::move(errorCallback));
}

void GameSparksService::ConnectAccountToFacebook(const std::string& accessToken,
                                                 const std::string& onlyAccount, bool hasGame,
                                                 Action callback, ErrorAction errorCallback) {
  logger.Info("Logging in using Facebook");
  AuthenticationRequest request("SocialConnectRequest");
  request.Data.Set("accessToken", accessToken);
  request.Data.Set("switchIfPossible", true);
  request.Data.Set("onlyAccount", onlyAccount);
  request.Data.Set("hasGame", hasGame);
  LogIn(request, std::move(callback), std::move(errorCallback));
}

// Common end of all log-ins. The callbacks run after this object has updated its state, so they
// can already use `UserId` or `LastError`.
void GameSparksService::LogIn(BackEndRequest& request, Action callback, ErrorAction errorCallback) {
  // `UserId` is read while the request is being built, so "oldPlayerId" names the user before this
  // log-in. It's empty if there was none.
  request.Data.Set(
      "scriptData",
      DataMap{{"version", GetVersionString()}, {"oldPlayerId", UserId()}, {"supportsCredentials", "true"}});
  GSTypedRequestExt::SafeSend(
      request,
      [this, callback = std::move(callback)](const BackEndResponse& response) {
        LoginSuccessCallback(response);
        SafeInvoke(callback);
      },
      [this, errorCallback = std::move(errorCallback)](const BackEndResponse& response) {
        LastError = LogInError(response);
        SafeInvoke(errorCallback, OnlineError{LastError, response.MayHaveArrived});
      });
}

void GameSparksService::LoginSuccessCallback(const BackEndResponse& response) {
  // Kept for the comparison below, since `SetUser` overwrites it. Going from "" to "u1" triggers
  // the event, but logging in again as "u1" doesn't. The event comes after the save, so its
  // listeners find the new credentials in the account.
  const std::string before = UserId();
  SetUser(response.Text("userId"));
  SaveCredentials(response);
  SetLogging(response);
  _account.Save(false);
  if (UserId() != before) GameSparksIdChangedEvent();
  logger.Warn("UserId: {0}", UserId());
}

void GameSparksService::SaveCredentials(const BackEndResponse& response) {
  const DataMap* script = ScriptDataOf(response);
  if (!script) return;
  const auto text = [&](const char* key) {
    return script->Contains(key) ? std::optional(TextIn(*script, key)) : std::nullopt;
  };
  // Replaces the whole record: a key missing from the response becomes empty instead of keeping
  // its old value. The server's id is stored with the credentials to show where they were used. A
  // response without script data has returned above and leaves the record unchanged.
  _account.LastLogIn = {text("username"), text("password"), HttpClient::OwnServer.Id()};
}

void GameSparksService::SetLogging(const BackEndResponse& response) {
  const DataMap* script = ScriptDataOf(response);
  const AnyValue* value = script ? script->Find(LoggingKeywords) : nullptr;
  if (!value) return;
  std::vector<std::string> keywords;
  const auto* list = value->As<AnyValue::List>();
  const auto isText = [](const AnyValue& word) { return word.As<std::string>() != nullptr; };
  // One wrong entry rejects the whole list: ["net", 5] leaves the previous keywords in place. An
  // empty list passes and clears them.
  if (!list || !std::ranges::all_of(*list, isText)) {
    // The data isn't logged, because it also contains credentials.
    return logger.Error("invalid loggingKeywords, of kind {0}", value->Value.index());
  }
  // The dereference needs no check of its own, because every word was found to be a text above.
  for (const AnyValue& word : *list) keywords.push_back(*word.As<std::string>());
  Services::Need<GameSparksLogger>().Keywords = std::move(keywords);
}

void GameSparksService::EnsureAuthenticated() {
  // Prevents a new account from being created after the player's data was deleted.
  if (const auto* context = ApplicationContext::Instance(); context && context->IsConsentRevoked) return;
  auto& authentication = Services::Need<AuthenticationService>();
  // Until one of these is set, the first log-in of the start is still to finish, and the timer
  // must not begin a second one beside it.
  const bool hasTried = authentication.IsInitialized || authentication.IsUpdateRequired;
  // A switch logs in itself. Its credentials don't match the player's document yet.
  if (!hasTried || !Available() || IsLoggedIn() || authentication.IsSwitchingAccount()) return;
  authentication.AsyncInitialize([this] {
    // The callback isn't told how the attempt ended, so the log-in is checked again before the
    // player is initialized.
    if (IsLoggedIn()) Services::Need<PlayerInitializer>().InitFlow(nullptr);
  });
}
