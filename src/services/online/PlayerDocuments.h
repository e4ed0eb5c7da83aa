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

/// Loads and saves the documents that the back end keeps of players. Every operation with a callback calls
/// one of them exactly once, later on the main thread. Part of the back end's client.
class PlayerDocuments {
 public:
  using Action = std::function<void()>;
  /// Both are none when the service holds no document.
  using PlayerAction =
      std::function<void(std::shared_ptr<PlayerData> player, std::optional<std::string> raw)>;

  static constexpr const char* PlayerDataKey = "playerData";

  /// Documents are read on the thread; without one, on the main one.
  PlayerDocuments(AccountManager& account, GameSparksService& session,
                  std::shared_ptr<BackgroundThreadRunner> asyncThread)
      : _account(account), _session(session), _asyncThread(std::move(asyncThread)) {}

  /// A document that can't be read is an error.
  void LoadPlayer(PlayerAction callback, ErrorAction errorCallback);
  /// Raises the document's revision. Refused when the service has a document by now, unless `force`.
  void SavePlayer(const std::shared_ptr<PlayerData>& player, Action callback, ErrorAction errorCallback,
                  bool force);
  /// Sends what differs from the document that was loaded as this text. Any thread.
  void PatchPlayer(const std::shared_ptr<PlayerData>& player, const std::string& remoteRaw, Action callback,
                   ErrorAction errorCallback, bool force);
  /// None when they can't be asked for.
  void GetFriends(std::function<void(std::vector<std::shared_ptr<PlayerData>>)> callback);

 private:
  struct LoadedPlayer;

  void InBackground(std::function<void()> work);
  void PlaceLoadedPlayer(LoadedPlayer& loaded, const PlayerAction& callback,
                         const ErrorAction& errorCallback);

  AccountManager& _account;
  GameSparksService& _session;
  std::shared_ptr<BackgroundThreadRunner> _asyncThread;
};
