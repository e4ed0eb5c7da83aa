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

/// The game's client of the back end: knows whether it can be reached and who is logged in there, and logs
/// in. Every operation with a callback calls one of them exactly once, later on the main thread. Owned by the
/// application context. Main thread only.
class GameSparksService : public IAsyncInitializable {
 public:
  using Action = std::function<void()>;

  static constexpr const char* LoggingKeywords = "loggingKeywords";
  /// A preference of the device.
  static constexpr const char* OverrideVersionKey = "overrideVersion";

  /// Documents are read on the thread; without one, on the main one.
  GameSparksService(AccountManager& account, BackEnd& backEnd,
                    std::shared_ptr<BackgroundThreadRunner> asyncThread = nullptr);
  ~GameSparksService() override;

  /// A step of the start, before anything is asked of the service.
  void Setup();
  /// Also a step: waits until the service is reached or known to be away.
  void AsyncInitialize(Action callback) override;

  /// The service can be reached.
  bool Available() const;
  bool NetworkIsAvailable() const { return Available(); }
  bool IsLoggedIn() const;
  /// Empty until the first log-in. From any thread.
  std::string UserId() const;
  /// Nobody is logged in any more.
  void ResetUser();
  static const KQConstants::GameSparksConstants::Env& GetEnv();
  /// The version that log-ins tell.
  static std::string GetVersionString();

  void LoginWithDevice(Action callback, ErrorAction errorCallback);
  /// With those of the account.
  void LoginWithCredentials(Action callback, ErrorAction errorCallback);
  /// By the social network's token; switches to the account that it belongs to. Refused when that isn't
  /// `onlyAccount`, unless this is empty.
  void ConnectAccountToFacebook(const std::string& accessToken, const std::string& onlyAccount,
                                Action callback, ErrorAction errorCallback);
  /// The account in use goes on without the social network.
  void DisconnectAccountFromFacebook(Action callback, ErrorAction errorCallback);

  PlayerDocuments Documents;
  BackgroundReports Reports;

  /// Another user than before is logged in.
  Signal<> GameSparksIdChangedEvent;
  /// The document of another player was loaded.
  Signal<> QuillbayIdChangedEvent;
  /// Another device changed the player's document.
  Signal<std::shared_ptr<PlayerData>> PlayerUpdatedEvent;

  bool IsInitialized = false;
  /// Of the last failed log-in.
  std::string LastError;

 private:
  void SetUser(const std::string& user);
  void LogIn(BackEndRequest& request, bool isDeviceLogin, Action callback, ErrorAction errorCallback);
  void LoginSuccessCallback(const BackEndResponse& response, bool isDeviceLogin);
  void SaveCredentials(const BackEndResponse& response, bool isDeviceLogin);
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
