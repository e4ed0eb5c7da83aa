#pragma once

#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>

#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "sdk/online/ServiceConnection.h"
#include "service/OnlineDatabase.h"

/// Players who change their documents all the time, each on an own connection to a server. If an answer is
/// lost, they look for the change in the stored document, and repeat it if it's missing, like the game.
class BusyPlayers {
 public:
  /// address: as the server prints it. pause: between the changes of a player.
  BusyPlayers(const std::string& address, int count, std::chrono::milliseconds pause = {})
      : _address(ServerAddress::Parse(address)), _pause(pause) {
    for (int i = 0; i < count; ++i) {
      _threads.emplace_back([this] { Play(); });
    }
  }
  ~BusyPlayers() { Stop(); }
  BusyPlayers(const BusyPlayers&) = delete;
  BusyPlayers& operator=(const BusyPlayers&) = delete;

  /// Waits for the last answers.
  void Stop() {
    _isStopped = true;
    for (std::thread& thread : _threads) thread.join();
    _threads.clear();
  }
  int64_t CountChanges() const { return _changes; }
  int64_t CountLostAnswers() const { return _lostAnswers; }
  /// Number of players whose document lacked an accepted change, or had one twice.
  int CountWrongSums() const { return _wrongSums; }
  /// Milliseconds until each change was answered. After `Stop`.
  std::vector<double>& AnswerTimes() { return _times; }

 private:
  using DataMap = AnyValue::Map;
  using SteadyClock = std::chrono::steady_clock;
  struct Player {
    ServiceConnection Server;
    std::string Session = {};
    int64_t Revision = 1, Count = 0;
    std::vector<double> Times = {};
  };
  static constexpr auto Timeout = std::chrono::seconds(30);

  /// About 3 KB, like that of a new player.
  static std::string MakeDocument(const std::string& user) {
    DataMap results;
    for (int i = 0; i < 45; ++i) {
      results.Set("main_1_" + std::to_string(i), DataMap{{"NumberOfStars", 3}, {"HighScore", 12'000 + i}});
    }
    const DataMap progress{{"main", DataMap{{"NodeProgressProfiles", results}}}};
    return WriteJson(AnyValue(DataMap{{"gameSparksId", user},
                                      {"Revision", 1},
                                      {"Counter", 0},
                                      {"LastTransactions", DataMap{{"device", "none"}}},
                                      {"RunShares", DataMap{{"run of " + user, DataMap()}}},
                                      {"UniverseProgresses", progress}}));
  }

  void Play() {
    Player player{{_address, MakeGuid()}};
    const DataMap account = Insist(player, "DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}});
    player.Session = TextIn(account, "session");
    try {
      Insist(player, "UpdatePlayerEvent",
             {{"playerData", DataMap{{"object", MakeDocument(TextIn(account, "userId"))}}}});
    } catch (const OnlineRefusal&) {
      // The document exists: it was stored by an earlier attempt whose answer was lost.
    }
    bool isRight = true;
    while (!_isStopped && isRight) {
      isRight = Change(player);
      std::this_thread::sleep_for(_pause);
    }
    const DataMap stored = Load(player);
    if (!isRight || *FindIn<int64_t>(stored, "Counter") != player.Count) ++_wrongSums;
    const std::lock_guard lock(_timesLock);
    _times.insert(_times.end(), player.Times.begin(), player.Times.end());
  }

  /// Returns false if the stored document has a wrong number of changes.
  bool Change(Player& player) {
    const std::string transaction = MakeGuid();
    const auto replace = [](const std::string& path, const std::string& value) {
      return R"({"op":"replace","path":"/)" + path + R"(","value":)" + value + "}";
    };
    while (true) {
      const std::string patch = "[" + replace("Counter", std::to_string(player.Count + 1)) + "," +
                                replace("LastTransactions/device", "\"" + transaction + "\"") + "," +
                                replace("Revision", std::to_string(player.Revision + 1)) + "]";
      const auto start = SteadyClock::now();
      try {
        player.Server.Ask("PatchPlayerEvent",
                          {{"patch", DataMap{{"object", patch}}}, {"revision", player.Revision + 1}},
                          player.Session, Timeout);
        player.Times.push_back(std::chrono::duration<double, std::milli>(SteadyClock::now() - start).count());
        ++player.Revision;
        break;
      } catch (const std::runtime_error&) {
        // Refused if the change was stored after the player had looked for it.
        ++_lostAnswers;
        const DataMap stored = Load(player);
        player.Revision = *FindIn<int64_t>(stored, "Revision");
        if (TextIn(*FindIn<DataMap>(stored, "LastTransactions"), "device") == transaction) break;
        if (*FindIn<int64_t>(stored, "Counter") != player.Count) return false;
      }
    }
    ++player.Count;
    ++_changes;
    return true;
  }

  DataMap Load(Player& player) {
    const DataMap account = Insist(player, "AccountDetailsRequest", {});
    const AnyValue read = ParseJson(TextIn(*FindIn<DataMap>(account, "scriptData"), "playerData"));
    return *read.As<DataMap>();
  }

  /// Repeats the request until there is an answer.
  static DataMap Insist(Player& player, const std::string& name, const DataMap& said) {
    while (true) {
      try {
        return player.Server.Ask(name, said, player.Session, Timeout);
      } catch (const OnlineFailure&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
      }
    }
  }

  const ServerAddress _address;
  const std::chrono::milliseconds _pause;
  std::atomic<bool> _isStopped = false;
  std::atomic<int64_t> _changes = 0, _lostAnswers = 0;
  std::atomic<int> _wrongSums = 0;
  std::mutex _timesLock;
  std::vector<double> _times;
  std::vector<std::thread> _threads;
};
