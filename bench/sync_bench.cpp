#include "Figures.h"
#include "LongTimePlayer.h"
#include "framework/profiles/ProfileParser.h"
#include "services/online/OnlineDevice.h"

namespace {

/// Syncs a player with a thousand won levels several times. Returns the median of the longest frame of each
/// sync, in milliseconds.
double MeasureMainThread(const std::string& folder) {
  OnlineDevice device(folder + "/kept", folder + "/online");
  device.Start();
  const auto player = LongTimePlayer().Copy();
  player->gameSparksId = device.Account.PlayerData->gameSparksId;
  player->QuillbayId = device.Account.PlayerData->QuillbayId;
  device.Account.SwitchPlayer(player, nullptr);
  device.Earn(1);
  device.Settle();
  std::vector<double> passes;
  for (int i = 0; i < 31; ++i) {
    device.Account.PlayerData->CoinBalance += 1;
    double longest = 0;
    do {
      const Clock::time_point start = Clock::now();
      device.Sync.Sync();
      device.Frame();
      longest = std::max(longest, MillisecondsSince(start));
      usleep(1000);
    } while (device.Sync.IsSyncing());
    passes.push_back(longest);
  }
  return At(passes, 0.5);
}

}  // namespace

/// Measures how long a sync blocks the main thread.
int main() {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  std::string folder = std::filesystem::temp_directory_path() / "sync-bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  std::printf("sync_main_thread_ms %.3f ms\n", MeasureMainThread(folder));
  std::filesystem::remove_all(folder);
}
