/*
 * Plays random histories of several devices against a simulated server, and compares what each
 * device owns at the end with what it has earned. A device plays on its own state, packs its
 * changes into a pending transaction, and merges the server's document back once the transaction
 * has arrived. Kills, lost answers and restored states interrupt this at random points. A history
 * depends on its seed, so a failing one can be repeated. Smaller tests with two devices follow for
 * single merge rules with exact numbers.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

#include "framework/core/Random.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/values/Guid.h"
#include "framework/values/TimeUtils.h"
#include "meta/account/AccountData.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"
#include "meta/rewards/RewardIds.h"

namespace {

/// The contents of a save file.
struct Device {
  // The state being played. `Cached` is the server state it is based on, and `Account` holds the
  // device id and a transaction that may be under way.
  std::shared_ptr<PlayerData> Player;
  std::shared_ptr<const PlayerData> Cached;
  AccountData Account;

  // The player is copied deeply because play changes it; the cached state is constant and can be
  // shared.
  Device Copy() const { return {Player->Copy(), Cached, Account}; }
};

/// Several devices of a player that play, end and are killed, while answers are lost and folders are
/// restored. Each reward also stores its amount under a unique name in the document, so that a lost or
/// repeated reward is detected.
class History {
 public:
  enum Accidents {
    /// The server is restored to an earlier state.
    Backup,
    /// The server has lost all data.
    NewServer,
    /// The player folder is copied, possibly while its game runs.
    Copy,
    /// The player folder is replaced by an earlier copy.
    OldFolder,
    /// The player was connected to another account and continues with the server's state.
    OtherAccount
  };

  // The devices start from the same server state, which is also their cached one, so at first
  // nothing waits to be sent.
  History(int seed, int devices, std::vector<Accidents> accidents)
      : _random(seed), _accidents(std::move(accidents)) {
    // The function captures nothing, hence the static time and clock error, which `Go` sets for
    // the device whose turn it is.
    TimeUtils::Source = +[] { return _now + _clockError; };
    const auto player = std::make_shared<PlayerData>();
    player->gameSparksId = "Ann";
    player->Lives = LivesModule::GenerationMax;
    AccountData start;
    // Two grants give the server two states, so that a backup has an earlier one to return to. The
    // large stock keeps the small losses in `Play` from bringing a balance below zero.
    for (const int amount : {100000, 3000}) {
      Get(*player, "at the start", amount);
      ++player->Revision;
      start.UpdateShare(*player);
      _server.push_back(player->Copy());
    }
    for (int i = 0; i < devices; ++i) {
      Device device{_server.back()->Copy(), _server.back(), {}};
      device.Account.DeviceId = std::to_string(i);
      AddDevice(std::move(device));
    }
  }

  /// If set, the game is restarted after each sync, and more boxes are opened.
  bool IsLong = false;
  ~History() { TimeUtils::Source = _realTime; }

  // Each step is a minute in which one device does something. Of twelve equally likely draws, six
  // play, three sync, and one each saves, restarts or may cause an accident. The loops at the end
  // bring the devices together, without which `FindFault` would report differences that are merely
  // unsent.
  void Go(int steps) {
    for (int step = 0; step < steps; ++step) {
      _now += TimeUtils::MILLISECONDS_IN_A_MIN;
      const int which = _random.NextInt(0, static_cast<int>(_devices.size()));
      // The clock of the second device is a day slow, that of the third is fast.
      _clockError = (which == 1 ? -24 : which == 2 ? 5 : 0) * 60 * TimeUtils::MILLISECONDS_IN_A_MIN;
      switch (_random.NextInt(0, 12)) {
        case 0:
          if (_random.NextInt(0, 3) == 0) InjectFault(which);
          break;
        case 1:
          Save(which);
          break;
        case 2:
          Restart(which);
          break;
        case 3:
        case 4:
        case 5:
          // Draws 0 to 4. The values 3 and 4 both count as answered, so two of five attempts
          // succeed.
          Sync(which, _random.NextInt(0, 5));
          if (!IsLong) break;
          Save(which);
          Restart(which);
          break;
        default:
          Play(which);
      }
    }
    for (int round = 0; round < 3; ++round) {
      for (size_t i = 0; i < _devices.size(); ++i) {
        // The first pass may just finish an old transaction; the next one sends what was played
        // since. The outer rounds carry the changes to the other devices.
        for (int pass = 0; pass < 3; ++pass) Sync(i, Answered);
      }
    }
  }

  // Call it after `Go`. Coins together with unopened boxes must match the rewards marked in the
  // document. The other goods are handed out in the same amounts as coins, so they must equal the
  // coin balance, except that lives start at `GenerationMax`. Returns an empty text if everything
  // fits.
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
      if (player.Lives - LivesModule::GenerationMax != player.CoinBalance) return "lives";
      // The final syncs have stored a document again even if the server was emptied, so the last
      // state isn't null here.
      if (worth != Worth(*_server.back())) return "the devices differ";
      for (const std::string& mark : _kept) {
        if (!player.TutorialProgress.Contains(mark)) return mark + " is gone";
      }
    }
    return "";
  }
  /// The history's steps as text.
  const std::string& Tell() const { return _story; }
  const PlayerData& OnServer() const { return *_server.back(); }

 private:
  // The order matters, because `Sync` compares with `>= Answered`. `Missed` means that the server
  // never received the data, `AnswerLost` that it stored them but the device doesn't know.
  enum Outcomes { Refused, Missed, AnswerLost, Answered };

  // The amount is the number after the last space: "task 7 1000" counts 1000, and a mark that ends
  // in " -3" subtracts three. Marks are keys, so merging the same one twice doesn't count it
  // twice, unlike a sum.
  static int Worth(const PlayerData& player) {
    int worth = 0;
    for (const auto& [mark, isDone] : player.TutorialProgress)
      worth += std::stoi(mark.substr(mark.rfind(' ')));
    return worth;
  }
  // Changes four goods by the same amount, since each of them is stored and merged in a way of its
  // own.
  static void Get(PlayerData& player, int amount) {
    player.CoinBalance += amount;
    player.DiamondFragmentInventory.Amount += amount;
    player.BoosterInventory["booster"] += amount;
    player.Lives += amount;
  }
  static void Get(PlayerData& player, const std::string& mark, int amount) {
    Mark(player, mark, amount);
    Get(player, amount);
  }
  static void Mark(PlayerData& player, const std::string& mark, int amount) {
    player.TutorialProgress.Set(mark + " " + std::to_string(amount), true);
  }
  static std::vector<RewardGrant> Rewards(int amount) {
    return {{RewardIds::Coin, amount},
            {RewardIds::DiamondFragment, amount},
            {"booster", amount},
            {RewardIds::LivesUnrestricted, amount}};
  }
  // The generated id makes a box unique. A given id lets two devices receive the same box.
  static void OpenBox(PlayerData& player, int amount, const std::string& id = MakeGuid()) {
    const auto box = std::make_shared<MysteryBoxRewardResult>();
    box->Id = id;
    box->Rewards = Rewards(amount);
    player.UnclaimedBoxes.push_back(box);
  }
  void Note(const std::string& what, size_t which) { _story += fmt::format("\n  {} {}", what, which); }

  void Play(int which) {
    PlayerData& player = *_devices[which].Player;
    const int before = Worth(player);
    // The small range often gives several devices the same task.
    const int task = _random.NextInt(0, IsLong ? 2000 : 20);
    const std::string id = std::to_string(task);
    switch (_random.NextInt(0, 5)) {
      case 0:
        for (int boxes = IsLong ? 5 : 1; boxes > 0; --boxes) {
          OpenBox(player, 100);
          // The mark is set on opening, not on claiming, so `FindFault` has to add unclaimed boxes
          // to the coins.
          Mark(player, "box " + player.UnclaimedBoxes.back()->Id, 100);
        }
        break;
      case 1:
        Claim(player);
        while (IsLong && !player.UnclaimedBoxes.empty()) Claim(player);
        break;
      case 2:
        // A task is paid once per player. If two offline devices solve it, both pay, and the merge
        // must reduce that to one payment.
        if (player.StoryMissionSave.Payments.Contains(id)) break;
        // Even tasks give a box that carries the task's id, odd ones pay at once. The mark, such
        // as "task 6 1000", is the same on every device and therefore counts once.
        if (task % 2 == 0) {
          OpenBox(player, 1000, id);
          Mark(player, "task " + id, 1000);
          player.StoryMissionSave.Payments.AddPayment(id, {{"mystery_gold", 1}});
        } else {
          Get(player, "task " + id, 1000);
          player.StoryMissionSave.Payments.AddPayment(id, Rewards(1000));
        }
        break;
      default:
        // Draws from -5 to 8, so coins and the other goods are also spent at times. The unique
        // name makes each result count separately.
        Get(player, "level " + MakeGuid(), _random.NextInt(-5, 9));
    }
    Note(fmt::format("{} won on", Worth(player) - before), which);
  }
  static void Claim(PlayerData& player) {
    if (player.UnclaimedBoxes.empty()) return;
    const auto box = player.UnclaimedBoxes.front();
    player.UnclaimedBoxes.erase(player.UnclaimedBoxes.begin());
    // The record tells a later merge that this box is paid, so a device that still holds it
    // unclaimed can't be paid again.
    player.ClaimedBoxes.AddPayment(box->Id, box->Rewards);
    Get(player, box->Rewards[0].Amount);
  }

  void AddDevice(Device device) {
    // Each loaded state begins a new run before it plays on, here as in `Restart`. A copied folder
    // thus doesn't continue the run of its original.
    device.Account.BeginRun();
    _devices.push_back(std::move(device));
    // Grows together with `_devices`, as both use the same index.
    _saved.emplace_back();
    Save(_devices.size() - 1);
  }
  void Save(size_t which) {
    Note("saved", which);
    Device& device = _devices[which];
    // The share must include the latest changes before the state is copied.
    device.Account.UpdateShare(*device.Player);
    _saved[which].push_back(device.Copy());
    // With these accidents a device may lose saved progress for good, so its marks can't be
    // demanded at the end. In the other histories, whatever was saved must survive.
    if (std::ranges::count(_accidents, OldFolder) || std::ranges::count(_accidents, OtherAccount)) return;
    for (const auto& [mark, isDone] : device.Player->TutorialProgress) _kept.insert(mark);
  }
  void Restart(size_t which) {
    Note("killed and started", which);
    // Everything since the last save is lost, including a transaction that wasn't saved.
    _devices[which] = _saved[which].back().Copy();
    _devices[which].Account.BeginRun();
  }

  void InjectFault(int which) {
    if (_accidents.empty()) return;
    Device& device = _devices[which];
    switch (_accidents[_random.NextInt(0, static_cast<int>(_accidents.size()))]) {
      case Backup:
        Note("server goes back to state", _random.NextInt(0, static_cast<int>(_server.size())));
        // The number drawn for the note is read back from the end of the story: "state 4" gives 4.
        // The old state is appended rather than cutting the list, so later backups can still
        // choose among all states.
        _server.push_back(_server[std::stoi(_story.substr(_story.rfind(' ')))]);
        break;
      case NewServer:
        Note("server is new; states", _server.size());
        _server.push_back(nullptr);
        break;
      case Copy:
        // Limits the number of devices, as each copy can be copied again.
        if (_devices.size() == 4) break;
        Note("copied", which);
        // The copy keeps the device id and a pending transaction, so two devices may send the same
        // one.
        AddDevice(_saved[which].back().Copy());
        break;
      case OldFolder:
        Note("older folder put back on", which);
        // The older state becomes the newest save, which is the one that `Restart` loads.
        _saved[which].push_back(
            _saved[which][_random.NextInt(0, static_cast<int>(_saved[which].size()))].Copy());
        Restart(which);
        break;
      case OtherAccount:
        // The account can be changed only after all changes have been sent.
        if (!_server.back() || device.Account.PendingTransaction ||
            !device.Player->IsEqual(device.Cached.get()))
          break;
        Note("comes back to his account on", which);
        // Player and cached state come from the server; the account data, with the device id,
        // stay.
        device = {_server.back()->Copy(), _server.back(), device.Account};
        device.Account.BeginRun();
    }
  }

  // Sends one transaction. An unanswered one is repeated unchanged, and newer changes wait for the
  // next call. `outcome` decides how far the exchange gets.
  void Sync(size_t which, int outcome) {
    Note(fmt::format("sent ({}) by", outcome), which);
    Device& device = _devices[which];
    const std::shared_ptr<const PlayerData> remote = _server.back();
    auto& pending = device.Account.PendingTransaction;
    if (!pending) {
      if (device.Player->IsEqual(device.Cached.get()) && remote && device.Player->IsEqual(remote.get()))
        return;
      device.Account.MakePendingTransaction(*device.Player, device.Cached);
    }
    // Must come before sending. If the game were killed after the server had stored the data, a
    // transaction without a saved id would be sent again as a new one and counted twice.
    Save(which);
    // A copy, because `pending` is reset before this function ends.
    const PlayerDelta transaction = *pending;
    std::shared_ptr<PlayerData> merged;
    if (remote) {
      const PlayerDeltaMerge merge(*transaction.Local, *transaction.Cached, *remote);
      // The id is already in the server's document, so an earlier answer was lost. The device
      // takes the document over and doesn't apply its changes again.
      if (merge.HasArrived(transaction.Id)) return TakeOver(which, remote);
      merged = merge.Merge();
      // The device has nothing that the server lacks, so no new state is stored.
      if (!merge.HasUnsentChanges(*merged)) return TakeOver(which, merged);
      // Enters the transaction's id in the document, where `HasArrived` looks for it after a lost
      // answer.
      PlayerDeltaMerge::Sign(*merged, device.Account.DeviceId, transaction.Id);
    } else {
      merged = transaction.Local->Copy();
      PlayerDeltaMerge::Sign(*merged, device.Account.DeviceId, transaction.Id);
    }
    merged->Revision = remote ? remote->Revision + 1 : 1;
    // After a refusal the transaction is dropped, but its changes are still in the player and go
    // into the next one. After `Missed` or `AnswerLost` it stays pending.
    if (outcome == Refused) return pending.reset();
    // The server stores texts.
    if (outcome != Missed)
      _server.push_back(JsonHelper::DeserializeObject<PlayerData>(JsonHelper::SerializeObject(*merged)));
    if (outcome >= Answered) TakeOver(which, merged);
  }
  // Adds what was played since sending to the server's state. With 100 coins sent, 103 now and 150
  // on the server, the player gets 153. A transaction must be pending, as its local state is the
  // base of this comparison.
  void TakeOver(size_t which, const std::shared_ptr<const PlayerData>& onServer) {
    Device& device = _devices[which];
    device.Account.UpdateShare(*device.Player);
    const auto sent = device.Account.PendingTransaction->Local;
    device.Player = PlayerDeltaMerge(*device.Player, *sent, *onServer).Merge();
    device.Account.PendingTransaction.reset();
    device.Cached = onServer;
  }

  // Read once, before a history replaces the clock, so each destructor restores the real one.
  static inline const auto _realTime = TimeUtils::Source.load();
  static inline int64_t _now = 1750000000000, _clockError = 0;

  Random _random;
  const std::vector<Accidents> _accidents;
  std::vector<Device> _devices;
  /// Saved states of each device; the last one is current.
  std::vector<std::vector<Device>> _saved;
  /// The last entry is the current one. Null: the server has no document.
  std::vector<std::shared_ptr<PlayerData>> _server;
  /// Names of rewards that must not be lost.
  std::set<std::string> _kept;
  std::string _story;
};

// Text that isn't a number gives 0, and then no history runs.
int Histories(int usual) {
  const char* wanted = std::getenv("HISTORIES");
  return wanted ? std::atoi(wanted) : usual;
}

/// The environment variable HISTORIES sets the number of simulated histories.
void ExpectRightSums(int count, const std::function<void(History&, int seed)>& go) {
  using enum History::Accidents;
  // The full list stands here twice so that it is used twice as often.
  const std::vector<std::vector<History::Accidents>> accidents = {
      {},
      {Copy},
      {Backup, OtherAccount},
      {Backup, Copy},
      {Backup, NewServer, Copy},
      {Backup, NewServer, Copy, OldFolder, OtherAccount},
      {Backup, NewServer, Copy, OldFolder, OtherAccount}};
  std::string shortest;
  int wrong = 0;
  for (int seed = 0; seed < count; ++seed) {
    // Seeds 0 to 4 use two devices, 5 to 9 three, and so on. That pattern repeats after 10 seeds
    // and the accidents after 7, so within 70 seeds each list meets both numbers.
    History history(seed, 2 + seed / 5 % 2, accidents[seed % accidents.size()]);
    go(history, seed);
    const std::string fault = history.FindFault();
    if (fault.empty()) continue;
    ++wrong;
    // The history with the shortest story is the easiest to follow, so it is the one reported.
    if (shortest.empty() || history.Tell().size() < shortest.size())
      shortest = history.Tell() + "\n" + fault + ", history " + std::to_string(seed);
  }
  EXPECT_EQ(wrong, 0) << "The shortest:" << shortest;
}

}  // namespace

TEST(Sync, KeepsAllSumsWhateverHappensToSaveFilesAndServer) {
  // The length grows by one step every ten seeds: 5 for the first ten, 24 for seeds 190 to 199.
  ExpectRightSums(Histories(200), [](History& history, int seed) { history.Go(5 + seed / 10 % 60); });
}

TEST(Sync, KeepsAllSumsForYears) {
  // A long history takes far more steps, so a fiftieth of the number is run: 4 instead of 200.
  ExpectRightSums(Histories(200) / 50, [](History& history, int) {
    history.IsLong = true;
    history.Go(450);
  });
}

/// Two offline devices of a player.
struct TwoDevices : testing::Test {
  TwoDevices() {
    const auto player = std::make_shared<PlayerData>();
    player->CoinBalance = 50;
    player->Lives = LivesModule::GenerationMax;
    // Done before copying, so both devices know the starting goods as the same share and don't add
    // them up.
    AccountData().UpdateShare(*player);
    for (Device* device : {&One, &Other}) *device = {player->Copy(), player, {}};
    Server = player;
  }
  // A sync that always succeeds. Unlike `History::Sync`, it neither repeats a transaction nor
  // looks for an earlier arrival.
  void Sync(Device& device) {
    device.Account.MakePendingTransaction(*device.Player, device.Cached);
    const PlayerDelta& sent = *device.Account.PendingTransaction;
    const auto merged = PlayerDeltaMerge(*sent.Local, *sent.Cached, *Server).Merge();
    PlayerDeltaMerge::Sign(*merged, device.Account.DeviceId, sent.Id);
    Server = device.Cached = merged;
    device.Player = PlayerDeltaMerge(*device.Player, *sent.Local, *merged).Merge();
  }
  void SyncAll() {
    // The first device syncs again at the end, because it hasn't yet seen the changes of the
    // second.
    for (Device* device : {&One, &Other, &One}) Sync(*device);
  }
  // The history entry holds the count after the change as well as the change itself, so the player
  // must be updated first.
  static void ChangeLives(Device& device, int lives, int64_t time) {
    device.Player->Lives += lives;
    device.Player->LivesHistory.emplace_back(time, device.Player->Lives, lives, "test");
  }

  Device One, Other;
  std::shared_ptr<const PlayerData> Server;
};

TEST_F(TwoDevices, CanSpendTheSameCoinsButOweNothing) {
  One.Player->CoinBalance -= 50;
  Other.Player->CoinBalance -= 45;
  SyncAll();
  // Together 95 of 50 coins were spent. The missing 45 are forgiven, so the 20 and 10 won
  // afterwards count in full.
  EXPECT_EQ(One.Player->CoinBalance, 0);
  One.Player->CoinBalance += 20;
  Other.Player->CoinBalance += 10;
  SyncAll();
  EXPECT_EQ(One.Player->CoinBalance, 30);
  EXPECT_EQ(Server->CoinBalance, 30);
}

TEST_F(TwoDevices, DontRefillLivesByWinningExtraOnes) {
  for (Device* device : {&One, &Other}) EXPECT_EQ(device->Player->Lives, 5);
  One.Player->TimeRegenerationStarted = 1'000;
  for (int i = 0; i < 5; ++i) ChangeLives(One, -1, 1'000 + i);
  ChangeLives(Other, 2, 2'000);
  SyncAll();
  // Five lives lost and two won leave 5 - 5 + 2 = 2. Taking the larger count would give 7 and undo
  // the losses.
  for (const Device* device : {&One, &Other}) EXPECT_EQ(device->Player->Lives, 2);
}

TEST_F(TwoDevices, KeepExtraLivesThatBothWinInTheSameMillisecond) {
  for (Device* device : {&One, &Other}) ChangeLives(*device, 1000, 2'000);
  SyncAll();
  // The two history entries are equal in all values, yet they are two events: 5 + 1000 + 1000.
  // Treating them as one would lose 1000 lives.
  for (const Device* device : {&One, &Other}) EXPECT_EQ(device->Player->Lives, 2005);
}

TEST_F(TwoDevices, GetTheSameBoxOnceThoughItsContentsDiffer) {
  int coins = 50;
  for (const bool isOtherClaimed : {false, true}) {
    for (const auto& [device, amount] : {std::pair(&One, 100), std::pair(&Other, 300)}) {
      const auto box = std::make_shared<MysteryBoxRewardResult>();
      box->Id = isOtherClaimed ? "second task" : "task";
      box->Rewards = {{RewardIds::Coin, amount}};
      // In the first round the second device still holds its box unopened; in the second round
      // both have been paid before they meet.
      if (device == &Other && !isOtherClaimed) {
        device->Player->UnclaimedBoxes.push_back(box);
      } else {
        device->Player->ClaimedBoxes.AddPayment(box->Id, box->Rewards);
        device->Player->CoinBalance += amount;
      }
    }
    SyncAll();
    // The first device syncs first, so its 100 coins count and the 300 of the other are dropped,
    // even where they were already paid.
    coins += 100;
    for (const Device* device : {&One, &Other}) {
      EXPECT_EQ(device->Player->CoinBalance, coins);
      EXPECT_TRUE(device->Player->UnclaimedBoxes.empty());
    }
  }
}

/// The server may be anybody's.
TEST(Sync, SurvivesHostileNumbers) {
  const auto local = std::make_shared<PlayerData>(), remote = std::make_shared<PlayerData>();
  for (const int64_t number : {std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max()}) {
    for (const auto& player : {local, remote}) {
      const auto share = std::make_shared<GoodsRecord>();
      // The upper half of the 64-bit limits gives exactly the 32-bit limits.
      share->Number = static_cast<int32_t>(number >> 32);
      share->Goods = {{RewardIds::Coin, number}, {"booster", number}};
      // The two names make these separate shares, whose sum wouldn't fit into 64 bits.
      player->RunShares.Set(player == local ? "here" : "there", share);
      player->CoinBalance = static_cast<int32_t>(number >> 32);
    }
    AccountData account;
    // Creates a local change. At the lower limit nothing is subtracted, since that would itself
    // overflow.
    local->CoinBalance -= number > 0 ? 1 : 0;
    account.UpdateShare(*local);
    const PlayerDeltaMerge merge(*local, *remote, *remote);
    const auto merged = merge.Merge();
    PlayerDeltaMerge::Sign(*merged, "device", "transaction");
    EXPECT_GE(merged->CoinBalance, 0);
  }
}
