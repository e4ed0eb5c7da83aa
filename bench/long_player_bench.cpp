// Costs for a player with ten thousand won levels and five years of play: the longest frame on the map while
// the game saves, the additional memory on the title compared to a new player, the time for merging the
// document with the server's, and the length of the document. For the length the player has won a thousand
// levels, which are already ten times as many as the game has.
#include <sys/wait.h>

#include <cstdio>
#include <fstream>

#include "LongTimePlayer.h"
#include "PlayedGame.h"
#include "framework/core/Services.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/storage/AsyncAccess.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDeltaMerge.h"
#include "meta/player/PlayerManager.h"

namespace {

constexpr int Levels = 10000, Years = 5;

void KeepLongTimePlayer(const OwnFolder& own) {
  const std::filesystem::path kept = own.Path / "kept";
  std::filesystem::remove_all(kept);
  std::filesystem::create_directories(kept);
  KQDataStore store(kept);
  AccountManager account(store);
  account.Initialize(nullptr);
  const auto player = LongTimePlayer(Levels, Years).Copy();
  player->gameSparksId = AccountManager::OfflinePlayerId;
  player->CoinBalance = 50;
  player->Lives = 5;
  account.SwitchPlayer(player, nullptr);
  account.SaveNow();
}

std::shared_ptr<PlayerData> ReadAgain(const PlayerData& player) {
  return JsonHelper::DeserializeObject<PlayerData>(JsonHelper::SerializeObject(player));
}

double DocumentMb() {
  const PlayerData player = LongTimePlayer(1000, Years);
  const auto merged = PlayerDeltaMerge(player, player, player).Merge();
  return static_cast<double>(JsonHelper::SerializeObject(*merged).size()) / 1024 / 1024;
}

/// Merges a completed task of this device with one of another device.
double MergeMilliseconds() {
  const auto cached = ReadAgain(LongTimePlayer(Levels, Years)), local = ReadAgain(*cached),
             remote = ReadAgain(*cached);
  for (const auto& [player, task] : {std::pair(local, "ours"), std::pair(remote, "theirs")}) {
    player->ShareRecords(*cached);
    player->CoinBalance += 25;
    player->StoryMissionSave.Payments.AddPayment(task, {{RewardIds::Coin, 25}});
    player->StoryMissionSave.CompletedAttemptIds.push_back(task);
  }
  std::vector<double> times(21);
  for (double& time : times) {
    const auto start = Clock::now();
    PlayerDeltaMerge(*local, *cached, *remote).Merge();
    time = MillisecondsSince(start);
  }
  return At(times, 0.5);
}

double ResidentMb() {
  std::ifstream status("/proc/self/statm");
  double all = 0, resident = 0;
  status >> all >> resident;
  return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1024 / 1024;
}

void RestFor(PlayedGame& player, double seconds) {
  for (const auto start = Clock::now(); MillisecondsSince(start) < seconds * 1000;) {
    player.Game->RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

/// Measured once the player document is synced and saved. Median, because both temporarily need more
/// memory.
double MemoryOnTitle(const std::string& dataFolder, const OwnFolder& own) {
  PlayedGame player(dataFolder, own.Path, 0);
  player.OpenTitle();
  player.WaitFor("the first sync", [] {
    const auto& account = Services::Need<AccountManager>();
    // Only documents that a sync has sent contain a transaction.
    return account.RemotePlayerData && account.RemotePlayerData->LastTransaction &&
           !account.AccountData.PendingTransaction;
  });
  // The game syncs changes that were made meanwhile, saves the result and then returns the freed memory.
  RestFor(player, 2 * AsyncAccess::SecondsBetweenSaves);
  std::vector<double> samples(100);
  for (double& sample : samples) {
    RestFor(player, 0.1);
    sample = ResidentMb();
  }
  return At(samples, 0.5);
}

/// Returns the longest frame in milliseconds. Adds a coin every second, so that there is always something to
/// save.
double WorstFrameOnMap(const std::string& dataFolder, const OwnFolder& own) {
  PlayedGame player(dataFolder, own.Path, 0);
  player.OpenTitle();
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  player.WaitFor("the map", [&] { return player.IsOnMap(); });
  RestFor(player, 2);
  double worst = 0;
  const auto start = Clock::now();
  for (int second = 0; second < 20;) {
    if (MillisecondsSince(start) > 1000 * second) {
      ++second;
      ++Services::Need<PlayerManager>().PlayerData().CoinBalance;
    }
    const auto frame = Clock::now();
    player.Game->RunFrame();
    worst = std::max(worst, MillisecondsSince(frame));
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return worst;
}

/// Runs the measurement in a separate process, so that memory of earlier games doesn't affect the result.
template <class Measure>
double InOwnProcess(Measure measure) {
  int ends[2];
  if (pipe(ends) != 0) return 0;
  const pid_t child = fork();
  if (child == 0) {
    const double result = measure();
    const bool isSent = write(ends[1], &result, sizeof result) == sizeof result;
    _exit(isSent ? 0 : 1);
  }
  close(ends[1]);
  double result = 0;
  const bool isThere = read(ends[0], &result, sizeof result) == sizeof result;
  close(ends[0]);
  waitpid(child, nullptr, 0);
  if (!isThere) exit(1);
  return result;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string dataFolder = count > 1 ? arguments[1] : "data";
  const OwnFolder own;
  // The first start rasterises the art for the following ones.
  InOwnProcess([&] {
    PlayedGame(dataFolder, own.Path, 0).OpenTitle();
    return 0.0;
  });
  std::filesystem::remove_all(own.Path / "kept");
  const double newPlayer = InOwnProcess([&] { return MemoryOnTitle(dataFolder, own); });
  InOwnProcess([&] {
    KeepLongTimePlayer(own);
    return 0.0;
  });
  const double longPlayer = InOwnProcess([&] { return MemoryOnTitle(dataFolder, own); });
  InOwnProcess([&] {
    KeepLongTimePlayer(own);
    return 0.0;
  });
  const double worst = InOwnProcess([&] { return WorstFrameOnMap(dataFolder, own); });
  std::printf("long_player_worst_frame_ms %.3f ms\n", worst);
  std::printf("long_player_memory_mb %.1f MB\n", longPlayer - newPlayer);
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  std::printf("long_player_merge_ms %.1f ms\n", MergeMilliseconds());
  std::printf("long_player_document_mb %.2f MB\n", DocumentMb());
}
