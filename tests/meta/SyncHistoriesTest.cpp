#include <gtest/gtest.h>

#include "framework/core/Random.h"
#include "framework/values/Guid.h"
#include "meta/account/AccountData.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"
#include "meta/rewards/RewardIds.h"

namespace {

/// All that a save file holds.
struct Device {
  std::shared_ptr<PlayerData> Player;
  std::shared_ptr<const PlayerData> Cached;
  AccountData Account;

  Device Copy() const { return {Player->Copy(), Cached, Account}; }
};

/// Devices of one player that play, end and are killed, while answers get lost. Besides, either the server
/// goes back to older backups, or the devices' folders are copied. Whatever the player gets leaves a mark
/// with its worth in the document, so that what is lost or comes twice makes a difference.
class History {
 public:
  enum Accidents { Backups, Copies };

  History(int seed, int devices, Accidents accidents) : _random(seed), _accidents(accidents) {
    const auto player = std::make_shared<PlayerData>();
    player->gameSparksId = "Ann";
    Get(*player, "start", 100000);
    _server.push_back(player->Copy());
    for (int i = 0; i < devices; ++i) {
      _devices.push_back({player->Copy(), _server[0], {}});
      _devices.back().Account.DeviceId = MakeGuid();
      Start(_devices.back());
      _saved.push_back(_devices.back().Copy());
    }
  }

  void Go(int steps) {
    for (int step = 0; step < steps; ++step) {
      const int which = _random.NextInt(0, static_cast<int>(_devices.size()));
      Device& device = _devices[which];
      switch (_random.NextInt(0, 12)) {
        case 0:
          if (_random.NextInt(0, 3) == 0) HaveAccident(which);
          break;
        case 1:
          _saved[which] = device.Copy();
          break;
        case 2:
          device = _saved[which].Copy();
          Start(device);
          break;
        case 3:
        case 4:
        case 5:
          Sync(which, _random.NextInt(0, 5));
          break;
        default:
          Play(*device.Player);
      }
    }
    for (int round = 0; round < 3; ++round) {
      for (size_t i = 0; i < _devices.size(); ++i) {
        for (int pass = 0; pass < 3; ++pass) Sync(i, Answered);
      }
    }
  }

  std::string FindFault() const {
    for (const Device& device : _devices) {
      const PlayerData& player = *device.Player;
      const int worth = Worth(player);
      int boxes = 0;
      for (const auto& box : player.UnclaimedBoxes) boxes += box->Rewards[0].Amount;
      const int got = player.CoinBalance + boxes;
      if (got != worth) return fmt::format("{} coins in place of {}", got, worth);
      if (player.DiamondFragmentInventory.Amount != player.CoinBalance) return "fragments";
      if (player.BoosterInventory.Get("booster") != player.CoinBalance) return "boosters";
      if (worth != Worth(*_server.back())) return "the devices differ";
    }
    return "";
  }

 private:
  enum Outcomes { Refused, Missed, AnswerLost, Answered };

  static int Worth(const PlayerData& player) {
    int worth = 0;
    for (const auto& [mark, isDone] : player.TutorialProgress)
      worth += std::stoi(mark.substr(mark.rfind(' ')));
    return worth;
  }
  static void Get(PlayerData& player, int amount) {
    player.CoinBalance += amount;
    player.DiamondFragmentInventory.Amount += amount;
    player.BoosterInventory["booster"] += amount;
  }
  static void Get(PlayerData& player, const std::string& mark, int amount) {
    Mark(player, mark, amount);
    Get(player, amount);
  }
  static void Mark(PlayerData& player, const std::string& mark, int amount) {
    player.TutorialProgress.Set(mark + " " + std::to_string(amount), true);
  }
  static std::vector<RewardGrant> Rewards(int amount) {
    return {{RewardIds::Coin, amount}, {RewardIds::DiamondFragment, amount}, {"booster", amount}};
  }
  static void OpenBox(PlayerData& player, int amount) {
    const auto box = std::make_shared<MysteryBoxRewardResult>();
    box->Id = MakeGuid();
    box->Rewards = Rewards(amount);
    player.UnclaimedBoxes.push_back(box);
  }

  void Play(PlayerData& player) {
    PaidRewards payment;
    // Often the same one on several devices.
    const int task = _random.NextInt(0, 20);
    payment.Id = std::to_string(task);
    switch (_random.NextInt(0, 5)) {
      case 0:
        OpenBox(player, 100);
        Mark(player, "box " + player.UnclaimedBoxes.back()->Id, 100);
        break;
      case 1: {
        if (player.UnclaimedBoxes.empty()) break;
        const auto box = player.UnclaimedBoxes.front();
        player.UnclaimedBoxes.erase(player.UnclaimedBoxes.begin());
        payment.Id = box->Id;
        payment.Rewards = box->Rewards;
        PaidRewards::Add(player.ClaimedBoxes, payment);
        Get(player, box->Rewards[0].Amount);
        break;
      }
      case 2:
        if (PaidRewards::Has(player.StoryMissionSave.Payments, payment.Id)) break;
        payment.Rewards = Rewards(1000);
        if (task % 2 == 0) {
          OpenBox(player, 1000);
          payment.BoxId = player.UnclaimedBoxes.back()->Id;
          Mark(player, "task " + payment.Id, 1000);
        } else {
          Get(player, "task " + payment.Id, 1000);
        }
        PaidRewards::Add(player.StoryMissionSave.Payments, payment);
        break;
      default:
        Get(player, "level " + MakeGuid(), _random.NextInt(-5, 9));
    }
  }
  static void Start(Device& device) { device.Account.BeginRun(*device.Player, *device.Cached); }

  void HaveAccident(int which) {
    if (_accidents == Backups) {
      _server.push_back(_server[_random.NextInt(0, static_cast<int>(_server.size()))]);
      return ComeBack(_devices[which]);
    }
    if (_devices.size() == 4) return;
    // The game has ended there.
    _saved[which] = _devices[which].Copy();
    _devices.push_back(_saved[which].Copy());
    _saved.push_back(_saved[which].Copy());
    Start(_devices[which]);
    Start(_devices.back());
  }

  /// The player was in another account for a while, which he left for when all had been sent.
  void ComeBack(Device& device) const {
    if (device.Account.PendingTransaction || !device.Player->IsEqual(device.Cached.get())) return;
    device.Account.GoOnFrom(*_server.back());
    device.Account.UnsentChanges.clear();
    device.Player = _server.back()->Copy();
    device.Cached = _server.back();
  }

  void Sync(int which, int outcome) {
    Device& device = _devices[which];
    const std::shared_ptr<const PlayerData> remote = _server.back();
    auto& pending = device.Account.PendingTransaction;
    if (!pending) {
      if (device.Player->IsEqual(device.Cached.get()) && device.Player->IsEqual(remote.get())) return;
      device.Account.MakePendingTransaction(device.Player->Copy(), device.Cached);
    }
    const PlayerDelta transaction = *pending;
    const PlayerDeltaMerge merge(transaction, *remote);
    if (merge.HasDouble(device.Account.DeviceId)) device.Account.TakeNewDeviceId();
    _saved[which] = device.Copy();
    if (merge.HasArrived()) return TakeOver(device, remote);
    const auto merged = merge.Merge();
    if (!merge.IsNews(*merged)) return TakeOver(device, merged);
    merge.Sign(*merged, device.Account.DeviceId);
    if (outcome == Refused) return device.Account.DropPendingTransaction();
    if (outcome != Missed) _server.push_back(merged);
    outcome >= Answered ? TakeOver(device, merged) : device.Account.KeepPendingTransaction();
  }
  static void TakeOver(Device& device, const std::shared_ptr<const PlayerData>& onServer) {
    const auto sent = device.Account.PendingTransaction->Local;
    device.Player = PlayerDataMerge(device.Player.get(), sent.get(), onServer.get()).Merge();
    device.Account.CompletePendingTransaction(*onServer);
    device.Cached = onServer;
  }

  Random _random;
  const Accidents _accidents;
  std::vector<Device> _devices, _saved;
  /// The last one is in use.
  std::vector<std::shared_ptr<const PlayerData>> _server;
};

}  // namespace

TEST(Sync, KeepsAllSumsWhateverHappensToSaveFilesAndServer) {
  for (int seed = 0; seed < 200; ++seed) {
    History history(seed, 2 + seed / 2 % 2, seed % 2 == 0 ? History::Backups : History::Copies);
    history.Go(60);
    EXPECT_EQ(history.FindFault(), "") << "history " << seed;
  }
}

TEST(Sync, KeepsAllSumsWhenABackupIsOlderThanManyStarts) {
  History history(21, 2, History::Backups);
  history.Go(600);
  EXPECT_EQ(history.FindFault(), "");
}
