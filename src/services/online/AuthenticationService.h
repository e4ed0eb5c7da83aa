#pragma once

#include <functional>
#include <string>

#include "framework/core/SafeInvoke.h"
#include "framework/threading/AsyncSeries.h"
#include "meta/account/AccountData.h"

class AccountManager;
class GameSparksService;
class PlayerData;

/// Logs the device's player in to the back end: as the social network's user, else with the stored
/// credentials, else as this device. Also links the account to the social network and back. Owned by the
/// application context. Main thread only.
class AuthenticationService : public IAsyncInitializable {
 public:
  using Action = std::function<void()>;
  /// The message is empty on a plain success.
  using ResultAction = std::function<void(bool isDone, const std::string& message)>;

  static constexpr const char* ClientUpdateRequiredError = "client update required";
  static constexpr const char* BadCredentialsError = "UNRECOGNISED";

  AuthenticationService(AccountManager& account, GameSparksService& backEnd)
      : _account(account), _backEnd(backEnd) {}

  /// A step of the start, and tried again for as long as nobody is logged in.
  void AsyncInitialize(Action callback) override;
  void Login(Action callback);
  /// Links the account in use to the social network's user, or switches to the one that is linked already.
  void ConnectToFacebook(ResultAction callback);
  /// Goes back to the device's own account. Whoever connected that one keeps it, without the network.
  void DisconnectFacebook(Action callback);

  /// The account that is logged in and the player's document don't belong together yet.
  bool IsSwitchingAccount() const { return !_switching.expired(); }

  /// Ends the session if the error says that the player was deleted on another device. False for other
  /// errors.
  bool CheckForDeletedPlayer(const std::string& error);
  /// The player was deleted on another device: no log-in may give them a new account.
  bool IsPlayerDeleted() const { return _isPlayerDeleted; }

  /// The first attempt has ended, however it went.
  bool IsInitialized = false;
  /// Opens the popup that asks for a newer version; set by whoever has popups.
  std::function<void()> OpenForcedUpdateAvailablePopup;
  std::function<void()> ShowNoInternetPopup;
  /// Deletes the local data and tells the player, with the claim code of the deletion. Called once.
  std::function<void(const std::string& claimCode)> OnPlayerDeleted;

 private:
  /// Where a switch that fails goes back to.
  struct Origin {
    std::string User;
    GameSparksCredentials Known, OfDevice;
    /// As the server knows it.
    std::shared_ptr<const PlayerData> Player;
  };

  void FacebookLogin(Action callback);
  void CredentialsLogin(Action callback);
  void DeviceLogin(Action callback);
  bool CheckForClientUpdateRequired(const std::string& error);
  /// The account of the stored credentials was deleted or never existed.
  static bool IsAccountGone(const std::string& error);
  bool CheckForBadCredentials(const std::string& error, const Action& callback);
  void LoginAsElsewhere(std::vector<GameSparksCredentials> known, Action callback);

  Origin GetOrigin() const;
  void GoBack(const Origin& origin);
  void FacebookConnectCallback(const Origin& origin, const ResultAction& callback);
  void GoToDevicesAccount(const Action& callback);
  void Unlink(Action callback, std::function<void(const std::string&)> fail);

  /// The action, during which the account is being switched.
  template <class... Args>
  std::function<void(Args...)> UntilSwitched(std::function<void(Args...)> action) {
    const auto switching = std::make_shared<bool>(true);
    _switching = switching;
    return [switching, action = std::move(action)](Args... args) { SafeInvoke(action, args...); };
  }

  AccountManager& _account;
  GameSparksService& _backEnd;
  bool _isPlayerDeleted = false;
  /// Lives as long as the action.
  std::weak_ptr<bool> _switching;
};
