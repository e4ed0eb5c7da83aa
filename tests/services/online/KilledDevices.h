#pragma once

#include <algorithm>
#include <fstream>
#include <set>

#include "DeviceProcess.h"
#include "TestServer.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "services/online/OnlineDevice.h"

/// Two devices of a player, each in its own process, that are killed repeatedly. At the end the coins,
/// boosters, fragments, boxes and stars must be correct.
class KilledDevices {
 public:
  using Start = std::function<std::unique_ptr<DeviceProcess>(const std::string& device)>;

  /// Runs in a device's process and executes commands. "earn N" earns coins. "lose REQUEST" loses the next
  /// answer to this request, and "refuse REQUEST" refuses all of them. "play" starts to earn, spend and win
  /// at random, and sometimes logs out or connects another person. "settle" returns the player's coins and
  /// the sum of those earned, or an error. Each saved reward is recorded in a file whose name is that of the
  /// save folder with "-earned" appended.
  static void Obey(const std::string& kept, const std::string& online);

  /// The devices save their players in subfolders of the folder, and use the same online service.
  KilledDevices(Start start, std::string folder, TestServer& online)
      : _start(std::move(start)), _folder(std::move(folder)), _online(online) {}

  /// Both devices play at the same time for this number of rounds. Sometimes answers are lost, and a server
  /// is killed. In each round one device is killed and restarted. With backups, the server's folder is
  /// sometimes copied, or restored from an earlier copy, while no device runs. Returns the number of wrong
  /// sums and lost rewards at the end.
  int CountWrongSums(int rounds, bool haveBackups);

 private:
  class Device;

  void StartDevice(int device) {
    _devices[device] = _start(Names[device]);
    _devices[device]->Tell("play");
  }
  void CopyOrPutBack();
  std::string EarnedFile(const std::string& device) const { return _folder + "/" + device + "-earned"; }
  std::set<std::string> ReadEarned(const std::string& device) const;
  void Report(const std::string& what) {
    ++_wrong;
    fprintf(stderr, "%s\n", what.c_str());
  }

  static constexpr const char* Names[] = {"first", "second"};
  // Markers in the file of earned rewards. `Holds`: the device started with this account. `PutBack`: the
  // server's folder was restored from an earlier copy.
  static constexpr const char *Holds = "holds", *PutBack = "put back";

  Start _start;
  std::string _folder;
  TestServer& _online;
  std::unique_ptr<DeviceProcess> _devices[2];
  int _wrong = 0;
};

/// Records each reward in the player's document.
class KilledDevices::Device : public OnlineDevice {
 public:
  Device(const std::string& kept, const std::string& online) : OnlineDevice(kept, online), _rewards(Player) {
    Provide(static_cast<RewardablesManager&>(_rewards));
  }

  std::string OpenBox() {
    const auto box = std::make_shared<MysteryBoxRewardResult>();
    box->Id = NewName();
    for (const char* reward :
         {RewardIds::Coin, Booster, RewardIds::DiamondFragment, RewardIds::LivesUnrestricted}) {
      box->Rewards.emplace_back(reward, InBox);
    }
    Account.PlayerData->UnclaimedBoxes.push_back(box);
    return Note("box " + box->Id);
  }
  std::string ClaimBox() {
    const auto& boxes = Account.PlayerData->UnclaimedBoxes;
    if (boxes.empty()) return OpenBox();
    const MysteryBoxRewardResultPtr box = boxes.front();
    FillLives();
    _rewards.GetModule<MysteryBoxModule>()->Claim(box, nullptr);
    return Note(ClaimOf(box->Id));
  }
  std::string WinLevel(const std::string& level, int stars) {
    auto& progress = Account.PlayerData->UniverseProgresses["main"];
    if (!progress) {
      progress = std::make_shared<SagaMapProgressProfile>();
      progress->Initialize("main");
    }
    auto& levels = dynamic_cast<SagaMapProgressProfile&>(*progress).LinearProgress;
    if (!levels.Find(level)) levels.Set(level, std::make_shared<LevelProgressProfile>());
    levels.Get(level)->RecordProgress(1, stars, 100.0f * static_cast<float>(stars));
    return Note(fmt::format("stars {} {}", level, stars));
  }

  /// Returns the first difference between the player's data and the recorded rewards, or an empty text.
  static std::string FindWrongSum(const PlayerData& player) {
    int sum = 0;
    for (const auto& [note, isDone] : player.TutorialProgress) {
      char kind[8] = "", name[64] = "";
      int number = 0;
      sscanf(note.c_str(), "%7s %63s %d", kind, name, &number);
      if (std::string(kind) == "coins") sum += number;
      if (std::string(kind) == "stars" && StarsOf(player, name) < number) return note + " are gone";
      if (std::string(kind) != "box") continue;
      const auto boxes =
          std::ranges::count(player.UnclaimedBoxes, name, [](const auto& box) { return box->Id; });
      if (boxes != (player.TutorialProgress.Contains(ClaimOf(name)) ? 0 : 1)) {
        return fmt::format("{} waits {} times", note, boxes);
      }
    }
    const int coins = player.CoinBalance, boosters = player.BoosterInventory.Get(Booster),
              fragments = player.DiamondFragmentInventory.Amount,
              lives = std::max(player.Lives - LivesModule::GenerationMax, 0);
    if (coins == sum && boosters == sum && fragments == sum && lives == sum) return "";
    return fmt::format("{} coins, {} boosters, {} fragments and {} extra lives, but earned {}", coins,
                       boosters, fragments, lives, sum);
  }

 private:
  static constexpr int InBox = 7;

  static std::string ClaimOf(const std::string& box) { return fmt::format("coins {} {}", box, InBox); }
  static int StarsOf(const PlayerData& player, const std::string& level) {
    const auto saga =
        std::dynamic_pointer_cast<SagaMapProgressProfile>(player.UniverseProgresses.Get("main"));
    const auto* found =
        saga ? dynamic_cast<const LevelProgressProfile*>(saga->LinearProgress.Find(level)) : nullptr;
    return found ? found->NumberOfStars : 0;
  }

  KQRewardablesManager _rewards;
};

inline void KilledDevices::Obey(const std::string& kept, const std::string& online) {
  Device device(kept, online);
  std::ofstream earned(kept + "-earned", std::ios::app);
  const auto note = [&](const std::string& what) {
    earned << device.Account.PlayerData->gameSparksId.value_or("") + " " + what << std::endl;
  };
  device.OnLoaded = [&] {
    note(Holds);
    // Some rewards may have been won in another account, from which the player was copied.
    for (const auto& [won, isDone] : device.Account.PlayerData->TutorialProgress) note(won);
  };
  device.Start();
  DeviceProcess::Answer(device.Connect() ? "ready" : "not connected");
  srand(static_cast<unsigned>(getpid()));
  const auto playOnce = [&]() -> std::string {
    // A new account has nothing to spend yet.
    if (device.Coins() < 100000) return device.Earn(1000000);
    switch (rand() % 6) {
      case 0:
        return device.OpenBox();
      case 1:
        return device.ClaimBox();
      case 2:
        return device.WinLevel(std::to_string(rand() % 50), rand() % 3 + 1);
      default:
        return device.Earn(rand() % 60 - 25);
    }
  };
  const char* const requests[] = {"PatchPlayerEvent",
                                  "PatchPlayerEvent",
                                  "AccountDetailsRequest",
                                  "SocialConnectRequest",
                                  "DeviceAuthenticationRequest",
                                  ""};
  bool isPlaying = false;
  while (true) {
    if (const std::string word = DeviceProcess::ReadWord(0); word == "play") {
      isPlaying = true;
      DeviceProcess::Answer("playing");
    } else if (word.starts_with("earn ")) {
      note(device.Earn(std::stoi(word.substr(5))));
      DeviceProcess::Answer("earned");
    } else if (word.starts_with("lose ")) {
      device.Store.AddFault({OnlineFault::Kinds::AnswerLost, word.substr(5), "", 0, 1});
      DeviceProcess::Answer("lost");
    } else if (word.starts_with("refuse ")) {
      device.Store.AddFault({OnlineFault::Kinds::Refused, word.substr(7), "busy"});
      DeviceProcess::Answer("refused");
    } else if (word == "settle") {
      isPlaying = false;
      const bool isSettled = device.Settle();
      const std::string wrong = Device::FindWrongSum(*device.Account.PlayerData);
      DeviceProcess::Answer(!isSettled       ? "not settled"
                            : !wrong.empty() ? wrong
                                             : fmt::format("{0} {0}", device.Coins()));
    }
    if (isPlaying && rand() % 5 == 0) note(playOnce());
    if (isPlaying && rand() % 200 == 0) {
      device.Store.AddFault({OnlineFault::Kinds::AnswerLost, requests[rand() % 6], "", 0, 1});
    }
    if (isPlaying && rand() % 100 == 0) {
      device.Person = rand() % 3 == 0 ? "Ben" : "Ann";
      rand() % 2 == 0 ? device.Disconnect() : static_cast<void>(device.ConnectAs(""));
    }
    device.Frame();
    device.Sync.Sync();
    usleep(1000);
  }
}

inline int KilledDevices::CountWrongSums(int rounds, bool haveBackups) {
  for (const int device : {0, 1}) StartDevice(device);
  for (int round = 0; round < rounds; ++round) {
    usleep(static_cast<useconds_t>(rand() % 400000));
    if (rand() % 2 == 0) {
      _online.Kill();
      _online.Start();
    }
    const int killed = rand() % 2;
    _devices[killed]->Kill();
    if (haveBackups && rand() % 4 == 0) {
      _devices[1 - killed]->Kill();
      _online.Kill();
      CopyOrPutBack();
      StartDevice(1 - killed);
    }
    StartDevice(killed);
  }
  // The device that synchronises last has all changes; the other one must receive them.
  for (const int device : {0, 1, 0}) {
    const std::string sums = _devices[device]->Tell("settle");
    int coins = 0, earned = 0;
    if (sscanf(sums.c_str(), "%d %d", &coins, &earned) != 2) {
      Report(fmt::format("the {} device: {}", Names[device], sums.empty() ? "ended by itself" : sums));
    }
  }
  std::set<std::string> known;
  for (const auto& [id, player] : _online.ReadAccounts()) {
    const std::string wrong = Device::FindWrongSum(*player);
    if (!wrong.empty()) Report(fmt::format("account {}: {}", id, wrong));
    for (const auto& [note, isDone] : player->TutorialProgress) known.insert(note);
  }
  for (const char* name : Names) {
    for (const std::string& note : ReadEarned(name)) {
      if (!known.contains(note)) Report(fmt::format("the {} device has won {} for nobody", name, note));
    }
  }
  return _wrong;
}

inline void KilledDevices::CopyOrPutBack() {
  namespace fs = std::filesystem;
  const fs::path backup = _folder + "/backup";
  const bool isPutBack = fs::exists(backup) && rand() % 2 == 0;
  const fs::path online = _online.Folder, from = isPutBack ? backup : online,
                 to = isPutBack ? online : backup;
  fs::remove_all(to);
  for (const char* name : Names) {
    if (isPutBack) std::ofstream(EarnedFile(name), std::ios::app) << "all " << PutBack << std::endl;
  }
  fs::copy(from, to, fs::copy_options::recursive);
}

/// Rewards that must not be lost. After the server's folder was restored, only the rewards of the account in
/// use are certain, because the device still has that player.
inline std::set<std::string> KilledDevices::ReadEarned(const std::string& device) const {
  std::vector<std::pair<std::string, std::string>> earned;
  std::ifstream file(EarnedFile(device));
  bool isPutBack = false;
  for (std::string account, note; file >> account && std::getline(file >> std::ws, note);) {
    if (note == PutBack) {
      isPutBack = true;
    } else if (note != Holds) {
      earned.emplace_back(account, note);
    } else if (std::exchange(isPutBack, false)) {
      std::erase_if(earned, [&](const auto& one) { return one.first != account; });
    }
  }
  std::set<std::string> notes;
  for (const auto& [account, note] : earned) notes.insert(note);
  return notes;
}
