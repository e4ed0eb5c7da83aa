#include "Figures.h"
#include "LongTimePlayer.h"
#include "framework/profiles/ProfileParser.h"
#include "services/online/OnlineDevice.h"

namespace {

/// The most that a pass takes of one frame, for somebody who played all of a thousand levels.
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

/// How well players stay the same on two devices that play at once, log out and change between accounts while
/// answers are lost and games are killed.
int main(int count, char** texts) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  if (count == 4 && std::string(texts[1]) == "--device") {
    Obey(texts[2], texts[3]);
    return 0;
  }
  std::string folder = std::filesystem::temp_directory_path() / "sync-bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  const std::string online = folder + "/shared";
  const auto start = [&](const char* device) {
    return std::make_unique<DeviceProcess>(
        std::vector<std::string>{"sync_bench", "--device", folder + "/" + device, online});
  };
  std::printf("sync_wrong_sums %d sums\n", CountWrongSums(start, folder, online, 50));
  std::printf("sync_main_thread_ms %.3f ms\n", MeasureMainThread(folder));
  std::filesystem::remove_all(folder);
}
