#include "Figures.h"
#include "LongTimePlayer.h"
#include "framework/profiles/ProfileParser.h"
#include "services/online/KilledDevices.h"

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

/// Checks that no reward is lost or counted twice on two devices that play at the same time, log out and
/// switch accounts, while responses are lost, games and the server are killed, and older backups of the
/// server are restored. Also measures how long a sync blocks the main thread.
int main(int count, char** texts) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  const std::vector<std::string> arguments(texts + 1, texts + count);
  if (count == 4 && arguments[0] == "--device") {
    KilledDevices::Obey(arguments[1], arguments[2]);
    return 0;
  }
  // Different faults in each run.
  srand(static_cast<unsigned>(getpid()));
  int rounds = 50;
  for (size_t i = 0; i + 1 < arguments.size(); ++i) {
    if (arguments[i] == "--rounds") rounds = std::atoi(arguments[i + 1].c_str());
  }
  std::string folder = std::filesystem::temp_directory_path() / "sync-bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  TestServer server(folder + "/server",
                    std::filesystem::path(texts[0]).parent_path() / "../src/server/server");
  const auto start = [&](const std::string& device) {
    return std::make_unique<DeviceProcess>(
        std::vector<std::string>{"sync_bench", "--device", folder + "/" + device, server.Start()});
  };
  std::printf("sync_wrong_sums %d sums\n", KilledDevices(start, folder, server).CountWrongSums(rounds, true));
  server.Kill();
  std::printf("sync_main_thread_ms %.3f ms\n", MeasureMainThread(folder));
  std::filesystem::remove_all(folder);
}
