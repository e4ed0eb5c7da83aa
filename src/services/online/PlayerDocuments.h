#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "services/online/OnlineError.h"

class AccountManager;
class BackgroundThreadRunner;
class GameSparksService;
class PlayerData;

/// Loads and saves player documents in the back end. Functions with callbacks call exactly one of them once,
/// later, on the main thread. Part of the back end's client.
class PlayerDocuments {
 public:
  using Action = std::function<void()>;
  /// Both are empty if the server has no document.
  using PlayerAction =
      std::function<void(std::shared_ptr<PlayerData> player, std::optional<std::string> raw)>;
  using Players = std::vector<std::shared_ptr<PlayerData>>;

  static constexpr const char* PlayerDataKey = "playerData";

  /// asyncThread reads documents; without it they are read on the main thread.
  PlayerDocuments(AccountManager& account, GameSparksService& session,
                  std::shared_ptr<BackgroundThreadRunner> asyncThread)
      : _account(account), _session(session), _asyncThread(std::move(asyncThread)) {}

  /// Unreadable documents count as errors.
  void LoadPlayer(PlayerAction callback, ErrorAction errorCallback);
  /// Increments the document's revision. Without `force` it fails if the server already has a document.
  void SavePlayer(const std::shared_ptr<PlayerData>& player, Action callback, ErrorAction errorCallback,
                  bool force);
  /// Sends a patch that turns remoteRaw, the document loaded from the server, into `player`. Any thread.
  void PatchPlayer(const std::shared_ptr<PlayerData>& player, const std::string& remoteRaw, Action callback,
                   ErrorAction errorCallback, bool force);
  /// Calls back with nothing if the request fails.
  /// only: id of an account, to load a single friend. Empty: all.
  void GetFriends(std::function<void(std::optional<Players>)> callback, const std::string& only = "");

 private:
  struct LoadedPlayer;

  void InBackground(std::function<void()> work);
  void PlaceLoadedPlayer(LoadedPlayer& loaded, const PlayerAction& callback,
                         const ErrorAction& errorCallback);

  AccountManager& _account;
  GameSparksService& _session;
  std::shared_ptr<BackgroundThreadRunner> _asyncThread;
};
