#include <cstdio>
#include <filesystem>

#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/OnlineOfflineManager.h"
#include "meta/player/PlayerData.h"
#include "meta/progress/LevelProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"

namespace {

/// Somebody who played all of a thousand levels, and much else.
PlayerData LongTimePlayer() {
  PlayerData data;
  auto progress = std::make_shared<SagaMapProgressProfile>();
  progress->Initialize("main");
  for (int i = 0; i < 1000; ++i) {
    const std::string node = NodeLocation("main", i / 20 + 1, "", i % 20 + 1).Export();
    auto level = std::make_shared<LevelProgressProfile>();
    level->Score = 1000 * i;
    level->NumberOfStars = i % 3 + 1;
    progress->LinearProgress.Set(node, level);
    auto history = std::make_shared<LevelNodeHistoryData>();
    history->Level.NumberOfLossesBeforeWinning = i % 7;
    data.History.Game.LinearHistory.Set(node, history);
    data.OtherTutorialProgressData.MarkTutorialCompleted("obstacle", node + "_1");
  }
  data.UniverseProgresses.Set("main", progress);
  for (int i = 0; i < 100; ++i) {
    const std::string id = "10000000" + std::to_string(i);
    data.History.Social.UniqueFriendsSentLivesTo.push_back(id);
    data.SentLifeDateByFriendID.Set(id, i);
    data.History.Purchase.PurchaseList.push_back(id);
    data.LiveOpsData.SeenKeys.push_back(id);
    data.LivesHistory.emplace_back(i, 4, -1, "lost");
  }
  return data;
}

template <class Action>
double MedianMilliseconds(Action action) {
  std::vector<double> times;
  for (int i = 0; i < 101; ++i) {
    const auto start = std::chrono::steady_clock::now();
    action();
    times.push_back(
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  std::nth_element(times.begin(), times.begin() + 50, times.end());
  return times[50];
}

}  // namespace

/// What saving costs the main thread: it looks for changes, and hands copies over to be written.
int main() {
  std::string folder = std::filesystem::temp_directory_path() / "player-bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  {
    KQDataStore store(folder);
    AccountManager account(store);
    account.Initialize(nullptr);
    account.SwitchPlayer(LongTimePlayer().Copy(), nullptr);
    OnlineOfflineManager saving(account);
    const double time = MedianMilliseconds([&] {
      // What is compared last.
      account.PlayerData->GDPR.ActiveClaimCode += '.';
      saving.Sync();
    });
    std::printf("save_main_thread_ms %.3f ms\n", time);
  }
  std::filesystem::remove_all(folder);
}
