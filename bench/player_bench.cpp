#include <cstdio>
#include <filesystem>

#include "LongTimePlayer.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"

namespace {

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

/// Time that saving takes on the main thread: detecting changes and copying the player's data for the writing
/// thread.
int main() {
  std::string folder = std::filesystem::temp_directory_path() / "player-bench-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  {
    KQDataStore store(folder);
    AccountManager account(store);
    account.Initialize(nullptr);
    account.SwitchPlayer(LongTimePlayer().Copy(), nullptr);
    const double time = MedianMilliseconds([&] {
      // Changes the member that is compared last.
      account.PlayerData->GDPR.ActiveClaimCode += '.';
      if (account.ShouldSave()) account.Save(false);
    });
    std::printf("save_main_thread_ms %.3f ms\n", time);
  }
  std::filesystem::remove_all(folder);
}
