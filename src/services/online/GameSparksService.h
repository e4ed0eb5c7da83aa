#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "context/KQConstants.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "framework/threading/MaintenanceTimer.h"
#include "services/online/BackgroundReports.h"
#include "services/online/PlayerDocuments.h"

class AccountManager;
class BackEnd;
class BackEndRequest;
class BackEndResponse;
class BackgroundThreadRunner;
class PlayerData;

/// The game's client of the back end: its availability, the logged-in user, and log-ins. Functions with an
/// errorCallback call exactly one of their callbacks once, later, on the main thread. Owned by the
/// application context. Main thread only.
class GameSparksService : public IAsyncInitializable {
 public:
  using Action = std::function<void()>;

  static constexpr const char* LoggingKeywords = "loggingKeywords";
  /// Key of the device preference that replaces the version sent with log-ins.
  static constexpr const char* OverrideVersionKey = "overrideVersion";

  /// asyncThread reads documents; without it they are read on the main thread.
  GameSparksService(AccountManager& account, BackEnd& backEnd,
                    std::shared_ptr<BackgroundThreadRunner> asyncThread = nullptr);
  ~GameSparksService() override;

  /// Step of the start. Until then `Available` returns false.
  void Setup();
  /// Step of the start: waits until the service is known to be available or unavailable.
  void AsyncInitialize(Action callback) override;

  bool Available() const;
  bool NetworkIsAvailable() const { return Available(); }
  bool IsLoggedIn() const;
  /// Empty before the first log-in and after `ResetUser`. Any thread.
  std::string UserId() const;
  /// Logs the user out.
  void ResetUser();
  static const KQConstants::GameSparksConstants::Env& GetEnv();
  /// Version sent with log-ins.
  static std::string GetVersionString();

  void LoginWithDevice(Action callback, ErrorAction errorCallback);
  /// Uses the account's credentials.
  void LoginWithCredentials(Action callback, ErrorAction errorCallback);
  /// Logs in to the account linked to the social network's user. If there is none, links the current account,
  /// or a new one if the current account isn't free.
  /// onlyAccount: logging in to any other account fails. Empty: all are allowed.
  /// hasGame: new users don't get the current account, since they bring a game of their own.
  void ConnectAccountToFacebook(const std::string& accessToken, const std::string& onlyAccount, bool hasGame,
                                Action callback, ErrorAction errorCallback);

  PlayerDocuments Documents;
  BackgroundReports Reports;

  /// A log-in has changed `UserId`.
  Signal<> GameSparksIdChangedEvent;
  /// The `QuillbayId` of a loaded document differs from the local player's.
  Signal<> QuillbayIdChangedEvent;
  /// Another device has changed the player's document.
  Signal<std::shared_ptr<PlayerData>> PlayerUpdatedEvent;

  bool IsInitialized = false;
  /// Error of the last failed log-in.
  std::string LastError;

 private:
  void SetUser(const std::string& user);
  void LogIn(BackEndRequest& request, Action callback, ErrorAction errorCallback);
  void LoginSuccessCallback(const BackEndResponse& response);
  void SaveCredentials(const BackEndResponse& response);
  void SetLogging(const BackEndResponse& response);
  void EnsureAuthenticated();

  AccountManager& _account;
  BackEnd& _backEnd;
  bool _isSetUp = false;
  mutable std::mutex _userLock;
  std::string _userId;
  Subscription _availability, _updates;
  std::optional<MaintenanceTimer> _authenticationTimer;
};
