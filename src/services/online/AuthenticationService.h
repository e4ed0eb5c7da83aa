#pragma once

#include <functional>
#include <string>

#include "framework/core/SafeInvoke.h"
#include "framework/threading/AsyncSeries.h"
#include "meta/account/AccountData.h"
#include "sdk/backend/BackEnd.h"

class AccountManager;
class GameSparksService;
class PlayerData;

/// Logs the player in to the back end: as the social network's user, or with the stored credentials, or as
/// this device. Also links the account to the social network and unlinks it. Owned by the application
/// context. Main thread only.
class AuthenticationService : public IAsyncInitializable {
 public:
  using Action = std::function<void()>;
  /// message: reason for a failure, or a warning after a success; otherwise empty.
  using ResultAction = std::function<void(bool isDone, const std::string& message)>;

  static constexpr const char* ClientUpdateRequiredError = BackEnd::UpdateRequiredError;
  static constexpr const char* BadCredentialsError = BackEnd::UnknownCredentialsError;

  AuthenticationService(AccountManager& account, GameSparksService& backEnd);
  ~AuthenticationService() override;

  /// Step of the start: logs the player in. Called again regularly while nobody is logged in.
  void AsyncInitialize(Action callback) override;
  void Login(Action callback);
  /// Switches to the account of the social network's user. New users get the current account with its player,
  /// or a new one if the current account already belongs to somebody.
  void ConnectToFacebook(ResultAction callback);
  /// Returns to the device's own account, in which nobody has connected. The user keeps theirs.
  void DisconnectFacebook(Action callback);

  /// On a server: adds the current player's progress from the game's own service. Afterwards the copy there
  /// isn't an earlier game of the device or of a person any more.
  void TakeEarlierGame();

  /// True while `ConnectToFacebook` or `DisconnectFacebook` is running. The logged-in account and the
  /// player's document may not match then.
  bool IsSwitchingAccount() const { return !_switching.expired(); }

  /// Ends the session if the error says that the player was deleted on another device. False for other
  /// errors.
  bool CheckForDeletedPlayer(const std::string& error);

  /// Set after the first log-in attempt, or immediately if the back end is unavailable. Not set if the game
  /// must be updated first.
  bool IsInitialized = false;
  /// The service has refused this version of the game. Log-ins are tried again, since it may accept the
  /// version later.
  bool IsUpdateRequired = false;
  /// Opens the popup that requests an update. Installed by `GameContext`.
  std::function<void()> OpenForcedUpdateAvailablePopup;
  std::function<void()> ShowNoInternetPopup;
  /// Called if a log-out fails because the server doesn't store the player's progress.
  std::function<void()> ShowRefusedPopup;
  std::function<bool()> IsLevelOpen;
  /// Called when the game has returned to the device's own player, because the server has ended the log-in.
  std::function<void()> ShowLoggedOutPopup;
  /// Deletes the local data and tells the player, with the claim code of the deletion. Called once.
  std::function<void(const std::string& claimCode)> OnPlayerDeleted;

 private:
  /// State to restore if a switch fails.
  struct Origin {
    std::string User;
    /// Copy from before the switch, when all changes had been sent to the server.
    std::shared_ptr<const PlayerData> Player;
  };

  void FacebookLogin(Action callback);
  /// Logs in as this device if there are no credentials.
  void CredentialsLogin(Action callback);
  void DeviceLogin(Action callback);
  /// callback: of the refused log-in.
  bool CheckForClientUpdateRequired(const std::string& error, const Action& callback);
  bool CheckForBadCredentials(const std::string& error, const Action& callback);

  /// Returns to the device's own account after the server has refused the person's credentials.
  void FollowLogOut(const Action& callback);
  /// On a server: returns the game that this device's person had before the device joined the server. Null if
  /// there is none, or if it is the current one.
  /// person: the name. Empty: the device's own game.
  std::shared_ptr<PlayerData> FindEarlierGame(const std::string& person) const;
  std::shared_ptr<PlayerData> FindEarlierGameOfPerson() const;
  Origin GetOrigin() const;
  void GoBack(const Origin& origin);
  void FacebookConnectCallback(const Origin& origin, const ResultAction& callback);
  /// isAsked: the player has logged out. Otherwise the server has, and unsent changes are kept until the
  /// person connects again.
  void SwitchToDeviceAccount(const Action& callback, bool isAsked);

  /// Wraps the action. The account counts as being switched until the wrapper is destroyed.
  template <class... Args>
  std::function<void(Args...)> UntilSwitched(std::function<void(Args...)> action) {
    const auto switching = std::make_shared<bool>(true);
    _switching = switching;
    return [switching, action = std::move(action)](Args... args) { SafeInvoke(action, args...); };
  }

  AccountManager& _account;
  GameSparksService& _backEnd;
  /// The player was deleted on another device: no log-in may give them a new account.
  bool _isPlayerDeleted = false;
  /// Continues the start of the game once the service accepts this version.
  Action _refusedStart;
  /// Valid while a wrapper of `UntilSwitched` exists.
  std::weak_ptr<bool> _switching;
};
