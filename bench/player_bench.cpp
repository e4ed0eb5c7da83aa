#include <cstdio>
#include <filesystem>

#include "framework/storage/AsyncAccess.h"
#include "framework/storage/AsyncJsonDataStore.h"
#include "framework/storage/FileAccess.h"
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

/// What saving costs the main thread: it looks for changes, and hands a copy over to be written.
int main() {
  const PlayerData data = LongTimePlayer();
  const auto saved = data.Copy();
  const std::string file = (std::filesystem::temp_directory_path() / "player_bench_save").string();
  AsyncJsonDataStore store(std::make_shared<AsyncAccess>(std::make_shared<FileAccess>(file)));
  const double time = MedianMilliseconds([&] {
    if (data.IsEqual(saved.get())) store.SetPending("playerData", data.Copy(), false);
  });
  std::printf("save_main_thread_ms %.3f ms\n", time);
  std::filesystem::remove(file);
}
