// Number of swaps per second, each resolved until the board has settled, on one thread and on eight.
#include <cstdio>
#include <ctime>
#include <thread>

#include "level/match3/GenericLevel.h"

namespace {

/// Creates a board with 9 columns, 8 rows, six colours, and a generator in the top cell of every column.
std::shared_ptr<const GenericLevelProfile> MakeLevel() {
  std::vector<CellPosition> generators;
  for (int column = 0; column < 9; ++column) generators.push_back({7, column});
  return std::make_shared<GenericLevelProfile>(std::vector<std::string>(8, "?????????"),
                                               std::vector<std::string>{"R", "G", "B", "Y", "P", "O"},
                                               generators);
}

void PlaySwaps(int32_t seed, int swaps) {
  GenericLevel level(MakeLevel(), seed);
  for (int swap = 0; swap < swaps; ++swap) level.SwapByHint();
}

struct Figures {
  double SwapsPerSecond;
  /// CPU time per swap, independent of other processes.
  double MicrosecondsPerSwap;
};

Figures Measure(int threads, int swapsEach) {
  const auto start = std::chrono::steady_clock::now();
  const std::clock_t startOfWork = std::clock();
  std::vector<std::thread> players;
  for (int player = 0; player < threads; ++player) players.emplace_back(PlaySwaps, player + 1, swapsEach);
  for (std::thread& player : players) player.join();
  const double swaps = threads * swapsEach;
  const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
  return {swaps / elapsed.count(),
          static_cast<double>(std::clock() - startOfWork) * 1e6 / CLOCKS_PER_SEC / swaps};
}

}  // namespace

int main() {
  PlaySwaps(1, 200);
  const Figures alone = Measure(1, 10000);
  const Figures eight = Measure(8, 10000);
  std::printf("resolved_swaps_per_s %.0f swaps/s\n", alone.SwapsPerSecond);
  std::printf("eight_sessions_speedup %.2f times\n", eight.SwapsPerSecond / alone.SwapsPerSecond);
  // Near 1 if the sessions don't slow each other down, even on a busy machine.
  std::printf("eight_sessions_processor_time %.2f times\n",
              eight.MicrosecondsPerSwap / alone.MicrosecondsPerSwap);
}
