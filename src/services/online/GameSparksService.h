#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "context/KQConstants.h"
#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"
#include "framework/threading/MaintenanceTimer.h"

class AccountManager;
class BackEnd;
class BackEndRequest;
class BackEndResponse;
class BackgroundThreadRunner;
class PlayerData;
class ReplayLocationProfile;
class GamesparksPayload;

/// Why something wasn't done.
struct OnlineError {
  std::string Text;
  /// No answer came, so it may have been done all the same.
  bool MayHaveArrived = false;

  operator const std::string&() const { return Text; }
};

/// The game's client of the back end: logs in, loads and saves the player's document, lists the friends,
/// checks what was bought, and sends reports in the background. Every operation with a callback calls one of
/// them exactly once, later on the main thread. Owned by the application context. Main thread only.
class GameSparksService : public IAsyncInitializable {
 public:
  using Action = std::function<void()>;
  /// An action that takes only a text will do.
  using ErrorAction = std::function<void(const OnlineError& error)>;
  /// Both are none when the service holds no document.
  using PlayerAction =
      std::function<void(std::shared_ptr<PlayerData> player, std::optional<std::string> raw)>;

  static constexpr const char* PlayerDataKey = "playerData";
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
  void ResetUser() { SetUser(""); }
  static const KQConstants::GameSparksConstants::Env& GetEnv();
  /// The version that log-ins tell.
  static std::string GetVersionString();

  void LoginWithDevice(Action callback, ErrorAction errorCallback);
  /// With those of the account.
  void LoginWithCredentials(Action callback, ErrorAction errorCallback);
  /// By the social network's token; switches to the account that it belongs to.
  void ConnectAccountToFacebook(const std::string& accessToken, Action callback, ErrorAction errorCallback);

  /// A document that can't be read is an error.
  void LoadPlayer(PlayerAction callback, ErrorAction errorCallback);
  /// Raises the document's revision. Refused when the service has a document by now, unless `force`.
  void SavePlayer(const std::shared_ptr<PlayerData>& player, Action callback, ErrorAction errorCallback,
                  bool force);
  /// Sends what differs from the document that was loaded as this text. Any thread.
  void PatchPlayer(const std::shared_ptr<PlayerData>& player, const std::string& remoteRaw, Action callback,
                   ErrorAction errorCallback, bool force);
  void GetFriends(std::function<void(std::vector<std::shared_ptr<PlayerData>>)> callback);

  /// None when the purchase is a good one.
  using ReceiptAction = std::function<void(const std::optional<OnlineError>& error)>;
  void VerifyGoogleReceipt(const std::string& originalJson, const std::string& signature,
                           ReceiptAction callback);
  void VerifyAppleReceipt(const std::string& receipt, bool sandbox, ReceiptAction callback);
  void ConsumeVirtualGood(const std::string& shortCode, int quantity, Action callback,
                          ErrorAction errorCallback);
  /// From the store's product ids to the short codes.
  void ListVirtualGoods(std::function<void(OrderedMap<std::string, std::string>)> callback);

  /// These wait in the account until they can be sent.
  void SendInstantReplay(const ReplayLocationProfile& level, const std::string& replay);
  void SendClientLog(const GamesparksPayload& payload);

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
  struct LoadedPlayer;

  void SetUser(const std::string& user);
  void LogIn(BackEndRequest& request, bool isDeviceLogin, Action callback, ErrorAction errorCallback);
  void LoginSuccessCallback(const BackEndResponse& response, bool isDeviceLogin);
  void SaveCredentials(const BackEndResponse& response, bool isDeviceLogin);
  void SetLogging(const BackEndResponse& response);
  void SetupPersistantAuthenticationChecker();
  void EnsureAuthenticated();
  void InBackground(std::function<void()> work);
  void PlaceLoadedPlayer(LoadedPlayer& loaded, const PlayerAction& callback,
                         const ErrorAction& errorCallback);
  void VerifyReceipt(const BackEndRequest& request, const ReceiptAction& callback);
  bool CanSendReports() const;
  void ProcessNextReplay();
  void ProcessNextLog();

  AccountManager& _account;
  BackEnd& _backEnd;
  std::shared_ptr<BackgroundThreadRunner> _asyncThread;
  bool _isSetUp = false;
  mutable std::mutex _userLock;
  std::string _userId;
  Subscription _availability, _updates;
  std::optional<MaintenanceTimer> _authenticationTimer, _replayTimer, _logTimer;
};
