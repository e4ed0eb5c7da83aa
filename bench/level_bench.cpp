// Swaps a second, each resolved until the board has settled, on one thread and on eight.
#include <cstdio>
#include <thread>

#include "level/match3/GenericLevel.h"

namespace {

/// A board of 9 columns and 8 rows in six colours, with a generator above every column.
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

double MeasureSwapsPerSecond(int threads, int swapsEach) {
  const auto start = std::chrono::steady_clock::now();
  std::vector<std::thread> players;
  for (int player = 0; player < threads; ++player) players.emplace_back(PlaySwaps, player + 1, swapsEach);
  for (std::thread& player : players) player.join();
  return threads * swapsEach /
         std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

int main() {
  PlaySwaps(1, 200);
  const double alone = MeasureSwapsPerSecond(1, 10000);
  std::printf("resolved_swaps_per_s %.0f swaps/s\n", alone);
  std::printf("eight_sessions_speedup %.2f times\n", MeasureSwapsPerSecond(8, 10000) / alone);
}
