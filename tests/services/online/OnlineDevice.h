#pragma once

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <set>

#include "DeviceProcess.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/threading/TaskQueue.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/Guid.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/social/SocialNetwork.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksService.h"
#include "services/online/ISocialSession.h"
#include "services/online/OnlineOfflineManager.h"
#include "services/online/PlayerInitializer.h"

/// A device whose player is connected as somebody, with all that lies between the save file and the online
/// folder but without screens. One in a process.
class OnlineDevice {
 public:
  OnlineDevice(const std::string& kept, const std::string& online)
      : _engine(Options(kept)),
        Store(online),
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
    Account.MakeNewPlayer = [](const std::string& id) {
      const auto player = std::make_shared<PlayerData>();
      player->gameSparksId = id;
      player->QuillbayId = MakeGuid();
      player->Lives = LivesModule::GenerationMax;
      return player;
    };
    _social.AskWhoYouAre = [this](const SocialNetwork::LoginCallback& answer) {
      answer(SocialLogin{Person, "cat", {1, 1, {0}}});
    };
  }
  ~OnlineDevice() {
    TaskQueue::Clear();
    ThreadUtil::Quit();
  }

  /// As the game starts.
  void Start() {
    Await([this](auto done) { Account.Initialize(done); });
    BackEndService.Setup();
    if (Account.IsTempPlayer()) Account.NewPlayer();
    Await([this](auto done) { BackEndService.AsyncInitialize(done); });
    Await([this](auto done) { _social.Initialize(done); });
    // As the network's service does.
    if (_social.UserId() != Account.PlayerData->facebookId.value_or("")) _social.LogOut();
    Await([this](auto done) { Authentication.AsyncInitialize(done); });
    Await([this](auto done) { Initializer.AsyncInitialize(done); });
    Sync.Initialize();
  }
  /// Who holds the device.
  std::string Person = "Ann";
  /// Both devices of a test are the same person's.
  bool Connect() { return _social.IsLoggedIn() || ConnectAs(""); }
  /// To a person whom that account is linked to.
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

  /// Lets the game find the service, which must live as long as this.
  template <class T>
  void Provide(T& service) {
    _services.Set(std::shared_ptr<T>(std::shared_ptr<void>(), &service));
  }

  void Frame(float seconds = 0.001f) {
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
  /// Passes until the server knows all and nothing more comes from it.
  bool Settle() {
    return SettleWith(Account, BackEndService, Sync, [this](const auto& isDone) { return RunUntil(isDone); });
  }
  /// The same in any game.
  static bool SettleWith(AccountManager& account, GameSparksService& backEnd, OnlineOfflineManager& sync,
                         const std::function<bool(std::function<bool()>)>& runUntil) {
    account.RemotePlayerData = nullptr;
    return runUntil([&] {
      if (!sync.IsSyncing() && !account.RemotePlayerData) {
        backEnd.Documents.LoadPlayer(
            [&account](auto player, auto) { account.RemotePlayerData = std::move(player); }, nullptr);
      }
      sync.Sync();
      return !account.AccountData.PendingTransaction && !sync.IsSyncing() && account.RemotePlayerData &&
             account.PlayerData->IsEqual(account.RemotePlayerData.get()) &&
             account.PlayerData->IsEqual(account.CachedPlayerData.get());
    });
  }

  // Each change of the coins leaves its amount in the document, under a name of its own. Whatever is lost or
  // comes twice makes the two differ.
  std::string Earn(int amount) {
    Account.PlayerData->CoinBalance += amount;
    Account.PlayerData->BoosterInventory[Booster] += amount;
    const std::string name = std::to_string(getpid()) + "." + std::to_string(++_changes);
    const std::string change = "coins " + name + " " + std::to_string(amount);
    Account.PlayerData->TutorialProgress.Set(change, true);
    Account.SaveNow();
    return change;
  }
  int Coins() const { return Account.PlayerData->CoinBalance; }
  int Boosters() const { return Account.PlayerData->BoosterInventory.Get(Booster); }
  int EarnedCoins() const {
    int sum = 0;
    for (const auto& [name, isDone] : Account.PlayerData->TutorialProgress) {
      if (name.starts_with("coins ")) sum += std::stoi(name.substr(name.rfind(' ')));
    }
    return sum;
  }

 private:
  class Social : public SocialNetwork, public ISocialSession {
   public:
    using SocialNetwork::SocialNetwork;
    bool SdkIsLoggedIn() const override { return IsLoggedIn(); }
    std::string AccessToken() const override { return CurrentAccessToken().value_or(SocialToken()).Text; }
    std::string UserId() const override { return CurrentAccessToken().value_or(SocialToken()).UserId; }
    bool Connecting() const override { return false; }
    void Logout() override { LogOut(); }
    void LinkTo(const std::string& account) {
      const std::string person = UserId();
      Send(
          "Link",
          [=](OnlineDatabase& data) {
            data.Run("UPDATE Accounts SET SocialId = ? WHERE Id = ?", person, account);
          },
          nullptr);
    }
  };

  static EngineOptions Options(const std::string& kept) {
    EngineOptions options;
    options.PersistentFolder = kept;
    options.IsHeadless = true;
    return options;
  }

  static constexpr const char* Booster = "booster_tile-pop";

  BaseTaskQueueRunner _runner;
  const bool _hasThreads = (ThreadUtil::Init(), true);
  Engine _engine;
  Services _services;
  int _changes = 0;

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
  Social _social;
};

/// Does as `DeviceProcess` tells. Words: "earn N"; "play" earns and spends at random from then on, and now
/// and then logs out or connects as somebody; "settle" answers with the coins that the player has and those
/// that were earned. What was earned for certain is noted in the file "earned" beside the kept folder.
inline void Obey(const std::string& kept, const std::string& online) {
  OnlineDevice device(kept, online);
  device.Start();
  DeviceProcess::Answer(device.Connect() ? "ready" : "not connected");
  srand(static_cast<unsigned>(getpid()));
  std::ofstream earned(kept + "-earned", std::ios::app);
  const auto earn = [&](int amount) { earned << device.Earn(amount) << std::endl; };
  bool isPlaying = false;
  while (true) {
    if (const std::string word = DeviceProcess::ReadWord(0); word == "play") {
      isPlaying = true;
      DeviceProcess::Answer("playing");
    } else if (word.starts_with("earn ")) {
      earn(std::stoi(word.substr(5)));
      DeviceProcess::Answer("earned");
    } else if (word == "settle") {
      isPlaying = false;
      const bool isSettled = device.Settle() && device.Boosters() == device.Coins();
      DeviceProcess::Answer(isSettled ? fmt::format("{} {}", device.Coins(), device.EarnedCoins())
                                      : "not settled");
    }
    // In a new account there is nothing to spend yet.
    if (isPlaying && rand() % 5 == 0) earn(device.Coins() < 100000 ? 1000000 : rand() % 60 - 25);
    if (isPlaying && rand() % 100 == 0) {
      device.Person = rand() % 3 == 0 ? "Ben" : "Ann";
      rand() % 2 == 0 ? device.Disconnect() : static_cast<void>(device.ConnectAs(""));
    }
    device.Frame();
    device.Sync.Sync();
    usleep(1000);
  }
}

/// Looks at what the service holds.
class AccountsInspector : public OnlineClient {
 public:
  explicit AccountsInspector(OnlineStore& store) : OnlineClient(store, "Inspector", {}) {}
  /// By the accounts' ids.
  OrderedMap<std::string, std::shared_ptr<PlayerData>> Read() {
    OrderedMap<std::string, std::shared_ptr<PlayerData>> players;
    Send(
        "Inspect",
        [&players](OnlineDatabase& data) {
          for (const OnlineRow& row : data.Run("SELECT Id, Document FROM Accounts WHERE Document <> ''")) {
            players.Set(row.Text("Id"), JsonHelper::DeserializeObject<PlayerData>(row.Text("Document")));
          }
        },
        nullptr);
    Store().WaitUntilIdle(std::chrono::minutes(1));
    return players;
  }
};

/// Both devices earn and spend at once for some rounds, change between accounts, log out and connect again.
/// In each round, answers are lost and one device is killed and started again. Returns how many sums are
/// wrong in the end.
inline int CountWrongSums(const std::function<std::unique_ptr<DeviceProcess>(const char* device)>& start,
                          const std::string& folder, const std::string& online, int rounds) {
  constexpr const char* names[] = {"first", "second"};
  const char* const requests[] = {"PatchPlayerEvent",     "PatchPlayerEvent",        "AccountDetailsRequest",
                                  "SocialConnectRequest", "SocialDisconnectRequest", ""};
  OnlineStore store(online);
  std::unique_ptr<DeviceProcess> devices[] = {start(names[0]), start(names[1])};
  for (const auto& device : devices) {
    device->Tell("earn 1000000");
    device->Tell("play");
  }
  for (int round = 0; round < rounds; ++round) {
    usleep(static_cast<useconds_t>(rand() % 400000));
    store.AddFault({OnlineFault::Kinds::AnswerLost, requests[rand() % 6], "", 0, rand() % 3 + 1});
    const int killed = rand() % 2;
    devices[killed]->Kill();
    devices[killed] = start(names[killed]);
    devices[killed]->Tell("play");
  }
  store.ClearFaults();
  int wrong = 0;
  const auto report = [&wrong](const std::string& what) {
    ++wrong;
    fprintf(stderr, "%s\n", what.c_str());
  };
  // The one that settles last knows all; the other has to hear of it.
  for (const int device : {0, 1, 0}) {
    const std::string sums = devices[device]->Tell("settle");
    int coins = 0, earned = 0;
    if (sscanf(sums.c_str(), "%d %d", &coins, &earned) != 2 || coins != earned)
      report(fmt::format("coins and what was earned on the {} device: {}", names[device], sums));
  }
  std::set<std::string> known;
  for (const auto& [id, player] : AccountsInspector(store).Read()) {
    int sum = 0;
    for (const auto& [change, isDone] : player->TutorialProgress) {
      if (!change.starts_with("coins ")) continue;
      known.insert(change);
      sum += std::stoi(change.substr(change.rfind(' ')));
    }
    if (sum != player->CoinBalance) {
      report(fmt::format("account {} has {} coins, but earned {}", id, player->CoinBalance, sum));
    }
  }
  for (const char* name : names) {
    std::ifstream earned(folder + "/" + name + "-earned");
    for (std::string change; std::getline(earned, change);) {
      if (!known.contains(change)) report(fmt::format("the {} device earned {} for nobody", name, change));
    }
  }
  return wrong;
}
