#pragma once

#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "context/ApplicationContext.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/threading/TaskQueue.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/Guid.h"
#include "meta/account/AccountManager.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/online/ServiceConnection.h"
#include "sdk/social/SocialNetwork.h"
#include "service/EmbeddedService.h"
#include "service/SqliteConnection.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksLogger.h"
#include "services/online/GameSparksService.h"
#include "services/online/ISocialSession.h"
#include "services/online/OnlineOfflineManager.h"
#include "services/online/PlayerInitializer.h"

/// A device without screens, but with all layers between the save file and the online service. A process can
/// have only one at a time.
class OnlineDevice {
 public:
  /// online: the address of a server, or the folder of a service in this process.
  OnlineDevice(const std::string& kept, const std::string& online)
      : _engine(Options(kept)),
        Store(online.starts_with("http") ? kept + "/online" : online, ConnectTo(online)),
        Server(Store),
        File(kept),
        Account(File),
        Player(Account),
        BackEndService(Account, Server, std::make_shared<BackgroundThreadRunner>("Documents")),
        Authentication(Account, BackEndService),
        Initializer(Account, BackEndService),
        Sync(Account, File, BackEndService),
        _social(Store, _engine.GetPreferences()) {
    Provide(Server), Provide(Account), Provide(Player), Provide(BackEndService), Provide(Authentication);
    Provide(Initializer), Provide(Sync), Provide(static_cast<ISocialSession&>(_social));
    Provide(_settings), Provide(_log), Provide(static_cast<IGameReadiness&>(_start));
    Account.MakeNewPlayer = [](const std::string& id) {
      const auto player = std::make_shared<PlayerData>();
      player->gameSparksId = id;
      player->QuillbayId = MakeGuid();
      player->Lives = LivesModule::GenerationMax;
      return player;
    };
    _social.RequestSocialLogin = [this](const SocialNetwork::LoginCallback& answer) {
      // On a server the first device creates the person, and the others use the password.
      const bool isKnown = _social.RefusedLogin() != nullptr;
      answer(SocialLogin{Person, "cat", {1, 1, {0}}, "password of " + Person, !isKnown});
    };
  }
  ~OnlineDevice() {
    TaskQueue::Clear();
    ThreadUtil::Quit();
  }

  /// Loads the saved player, then starts the services.
  void Start() {
    Await([this](auto done) { Account.Initialize(done); });
    SafeInvoke(OnLoaded);
    BackEndService.Setup();
    if (Account.IsTempPlayer()) Account.NewPlayer();
    Await([this](auto done) { BackEndService.AsyncInitialize(done); });
    Await([this](auto done) { _social.Initialize(done); });
    // The game's social service does this, too.
    if (_social.UserId() != Account.PlayerData->facebookId.value_or("")) _social.LogOut();
    Await([this](auto done) { Authentication.AsyncInitialize(done); });
    Await([this](auto done) { Initializer.AsyncInitialize(done); });
    Sync.Initialize();
  }
  /// Called when the saved player has been loaded.
  std::function<void()> OnLoaded;
  /// The person who uses the device.
  std::string Person = "Ann";
  /// Connects `Person`, unless a person is already connected.
  bool Connect() { return _social.IsLoggedIn() || ConnectAs(""); }
  /// Connects `Person`. If an account is given, links it to the person first.
  bool ConnectAs(const std::string& account) {
    Await(
        [this](auto done) { _social.LogInWithReadPermissions({}, [done](const SocialResult&) { done(); }); });
    if (!account.empty()) _social.LinkTo(account);
    bool isConnected = false;
    Await([&](auto done) {
      Authentication.ConnectToFacebook([&isConnected, done](bool isDone, const std::string&) {
        isConnected = isDone;
        done();
      });
    });
    return isConnected;
  }
  void Disconnect() {
    Await([this](auto done) { Authentication.DisconnectFacebook(done); });
  }

  /// Registers a service without owning it.
  template <class T>
  void Provide(T& service) {
    _services.Set(std::shared_ptr<T>(std::shared_ptr<void>(), &service));
  }

  /// Thrown in place of a frame by a game that is killed.
  struct Killed {};
  /// Number of frames until the game is killed. Negative: it isn't.
  int FramesLeft = -1;
  void Frame(float seconds = 0.001f) {
    if (FramesLeft >= 0 && FramesLeft-- == 0) throw Killed();
    _runner.Update(seconds);
    ThreadUtil::Update();
  }
  bool RunUntil(const std::function<bool()>& isDone, int milliseconds = 100000) {
    for (int i = 0; i < milliseconds && !isDone(); ++i) {
      Frame();
      usleep(1000);
    }
    return isDone();
  }
  void Await(const std::function<void(std::function<void()>)>& start) {
    bool isDone = false;
    start([&isDone] { isDone = true; });
    if (!RunUntil([&] { return isDone; })) throw std::runtime_error("no answer");
  }
  /// Synchronises until neither the device nor the server has new changes.
  bool Settle() {
    return SettleWith(Account, BackEndService, Sync, [this](const auto& isDone) { return RunUntil(isDone); });
  }
  /// Like `Settle`, for any game.
  static bool SettleWith(AccountManager& account, GameSparksService& backEnd, OnlineOfflineManager& sync,
                         const std::function<bool(std::function<bool()>)>& runUntil) {
    account.RemotePlayerData = nullptr;
    // Only one question at a time, since a busy server would have to answer all of them.
    const auto isAsking = std::make_shared<bool>(false);
    return runUntil([&] {
      if (!*isAsking && !sync.IsSyncing() && !account.RemotePlayerData) {
        *isAsking = true;
        backEnd.Documents.LoadPlayer(
            [&account, isAsking](auto player, auto) {
              *isAsking = false;
              account.RemotePlayerData = std::move(player);
            },
            [isAsking](const OnlineError&) { *isAsking = false; });
      }
      sync.Sync();
      return !account.AccountData.PendingTransaction && !sync.IsSyncing() && account.RemotePlayerData &&
             account.PlayerData->IsEqual(account.RemotePlayerData.get()) &&
             account.PlayerData->IsEqual(account.CachedPlayerData.get());
    });
  }

  // Each change also stores its amount under a unique name in the document, so that a lost or repeated change
  // makes the sums differ. Coins, boosters of one kind, fragments and extra lives change by the same amount.
  std::string Earn(int amount) {
    static int names = 0;
    PlayerData& player = *Account.PlayerData;
    player.CoinBalance += amount;
    player.BoosterInventory[Booster] += amount;
    player.DiamondFragmentInventory.Amount += amount;
    player.Lives = std::max(player.Lives, LivesModule::GenerationMax) + amount;
    const std::string note = fmt::format("coins {}.{} {}", getpid(), ++names, amount);
    player.TutorialProgress.Set(note, true);
    Account.SaveNow();
    return note;
  }
  int Coins() const { return Account.PlayerData->CoinBalance; }

 private:
  static constexpr const char* Booster = "booster_tile-pop";

  class Social : public SocialNetwork, public ISocialSession {
   public:
    using SocialNetwork::SocialNetwork;
    bool SdkIsLoggedIn() const override { return IsLoggedIn(); }
    std::string AccessToken() const override { return CurrentAccessToken().value_or(SocialToken()).Text; }
    std::string UserId() const override { return CurrentAccessToken().value_or(SocialToken()).UserId; }
    std::string UserName() const override { return CurrentAccessToken().value_or(SocialToken()).Name; }
    bool Connecting() const override { return false; }
    void Logout() override { LogOut(); }
    void LinkTo(const std::string& account) {
      SqliteConnection(Store().Folder() + "/" + EmbeddedService::FileName)
          .Run("UPDATE Accounts SET SocialId = ? WHERE Id = ?", UserId(), account);
    }
  };

  static ServiceLink::Factory ConnectTo(const std::string& online) {
    const bool isOnServer = online.starts_with("http");
    const ServerAddress address = ServerAddress::Parse(isOnServer ? online : "");
    HttpClient::OwnServer = address;
    if (!isOnServer) return nullptr;
    return [address](const std::string& run) { return std::make_unique<ServiceConnection>(address, run); };
  }
  static EngineOptions Options(const std::string& kept) {
    EngineOptions options;
    options.PersistentFolder = kept;
    options.IsHeadless = true;
    return options;
  }

  BaseTaskQueueRunner _runner;
  /// Also drops tasks that threads of the previous device have added while it was being destroyed.
  const bool _hasThreads = (TaskQueue::Clear(), ThreadUtil::Init(), true);
  Engine _engine;
  Services _services;

 public:
  OnlineStore Store;
  BackEnd Server;
  KQDataStore File;
  AccountManager Account;
  PlayerManager Player;
  GameSparksService BackEndService;
  AuthenticationService Authentication;
  PlayerInitializer Initializer;
  OnlineOfflineManager Sync;

 private:
  /// Always ready, because tests use the device only after `Start`.
  struct Started : IGameReadiness {
    bool GameIsReady() const override { return true; }
    bool HaveOnlineAttemptsCompleted() const override { return true; }
  };

  Social _social;
  DeviceGameSettings _settings{File};
  GameSparksLogger _log;
  Started _start;
};
