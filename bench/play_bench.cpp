// Measures the frame time in a boss level, the share of quick swipes that become swaps, the response time of
// a waiting level to a touch, the memory growth per level, and the loading times of the title, a level and
// its first move. The environment variable LEVELS sets the number of levels for the memory measurement. A new
// player's loading time of the title includes the studio's logo, but not the intro film, which is skipped.
//
// Usage: play_bench DATA_FOLDER [LEVEL_ID...]
// With level ids, only the frame time in each of these levels is measured.
#include <malloc.h>

#include <cstdio>
#include <cstdlib>

#include "PlayedGame.h"
#include "engine/graphics/Camera.h"
#include "engine/platform/Input.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/view/board/BoardView.h"
#include "level/view/board/CellContainer.h"

namespace {

constexpr const char* BusiestLevel = "boss-3-3";
constexpr const char* PlainLevel = "01";
constexpr float FrameSeconds = 1 / 60.0f;

double UsedKib() {
  const struct mallinfo2 memory = mallinfo2();
  return static_cast<double>(memory.uordblks + memory.hblkhd) / 1024;
}

/// Measures the frame times of the selected level, without idle frames and the loading of the next play.
void MeasureFrames(PlayedGame& player, const std::string& name, size_t frames) {
  std::vector<double> times;
  player.BeginLevel();
  while (times.size() < frames) {
    player.Move();
    while (!player.HasEnded && !player.MayPlayerMove() && !KQPopupAccessor::Instance()->IsActive()) {
      const auto start = Clock::now();
      player.Game->RunFrame();
      times.push_back(MillisecondsSince(start));
      // Gives the level's thread time to run, like the rest of a real frame.
      std::this_thread::sleep_for(std::chrono::microseconds(200));
      if (times.size() > 4 * frames) break;
    }
    player.WaitForMove();
  }
  std::printf("%s_frame_ms_median %.3f ms\n", name.c_str(), At(times, 0.5));
  std::printf("%s_frame_ms_p99 %.3f ms\n", name.c_str(), At(times, 0.99));
  std::fflush(stdout);
}

/// Measures the time from the frame with the touch to the answer of the level's thread, which was sleeping.
double MeasureAnswer(PlayedGame& player) {
  const CellContainerPtr cell = player.Game->FindComponent<BoardView>()->GetAllCellViews().front();
  const Vec3 place = cell->CellCollider->GetTransform().Position();
  LevelViewUpdateResponder& answers = *player.Scene()->SessionBuilder.GetUpdater();
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  // The answer may already be shown in the same frame; it is then no longer waiting for pickup.
  bool isShown = false;
  const auto subscription =
      player.Scene()->ViewBuilder.Controller->Controller->DequeueResponse.Listen([&] { isShown = true; });
  const auto start = Clock::now();
  player.Game->GetInput().PushTouch(0, TouchPhase::Began, Camera::Main()->WorldToScreen(place).XY());
  player.Game->RunFrame();
  while (!isShown && !answers.HasPackagesForPickup() && MillisecondsSince(start) < 1000) {
  }
  const double waited = MillisecondsSince(start);
  player.Touch(TouchPhase::Ended, *cell);
  return waited;
}

template <class T>
bool Holds(const BaseUpdatePackage& package) {
  if (As<T>(&package)) return true;
  const auto* group = As<UpdatePackage>(&package);
  return group && std::ranges::any_of(group->Tasks, [](const auto& task) { return Holds<T>(*task); });
}

/// Swipes from a cell to its neighbour in real time. Returns true if the level recognised a swap, whether
/// valid or not.
bool Flick(PlayedGame& player, CellPosition from, CellPosition to, double milliseconds) {
  const auto* board = player.Game->FindComponent<BoardView>();
  const auto place = [&](CellPosition at) {
    return Camera::Main()
        ->WorldToScreen(board->GetCellView(at)->CellCollider->GetTransform().Position())
        .XY();
  };
  const Vec2 start = place(from), end = place(to);
  PackageController& packages = *player.Scene()->ViewBuilder.Controller->Controller;
  bool isSwap = false;
  const auto subscription = packages.DequeueResponse.Listen(
      [&] { isSwap = isSwap || Holds<SwapUpdatePackage>(*packages.LastPackage); });
  Input& input = player.Game->GetInput();
  const auto begin = Clock::now();
  input.PushTouch(0, TouchPhase::Began, start);
  for (bool isDown = true; isDown || (!isSwap && MillisecondsSince(begin) < 1000);) {
    player.Game->RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(15));
    if (!isDown) continue;
    const double share = std::min(1.0, MillisecondsSince(begin) / milliseconds);
    isDown = share < 1;
    input.PushTouch(0, isDown ? TouchPhase::Moved : TouchPhase::Ended,
                    Lerp(start, end, static_cast<float>(share)));
  }
  return isSwap;
}

/// Tests swipes in all directions at different speeds.
double ShareOfAnsweredFlicks(PlayedGame& player) {
  constexpr CellPosition ways[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
  int answered = 0, count = 0;
  for (double milliseconds = 20; milliseconds <= 100; milliseconds += 10) {
    for (const CellPosition way : ways) {
      const CellPosition from{4, 4};
      answered += Flick(player, from, {from.A + way.A, from.B + way.B}, milliseconds) ? 1 : 0;
      ++count;
      player.WaitForMove();
    }
  }
  return 100.0 * answered / count;
}

void MeasureAnswers(PlayedGame& player) {
  std::printf("flicks_answered %.0f %%\n", ShareOfAnsweredFlicks(player));
  std::vector<double> answers;
  while (answers.size() < 50) {
    answers.push_back(MeasureAnswer(player));
    player.WaitForMove();
  }
  std::printf("touch_to_answer_ms_median %.3f ms\n", At(answers, 0.5));
  std::printf("touch_to_answer_ms_p99 %.3f ms\n", At(answers, 0.99));
}

/// Waits two seconds for the previous music to be released and the new music to be decoded, since both are
/// much larger than the measured differences.
void WaitForMusic(PlayedGame& player) {
  for (int i = 0; i < 200; ++i) {
    player.Game->RunFrame();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

void MeasureMemory(PlayedGame& player) {
  const char* wanted = std::getenv("LEVELS");
  const int levels = wanted ? std::atoi(wanted) : 20;
  double before = 0;
  // The first five levels fill caches, so they aren't measured.
  for (int i = 0; i < levels + 5; ++i) {
    if (i == 5) {
      WaitForMusic(player);
      before = UsedKib();
    }
    player.BeginLevel();
    player.Move();
  }
  WaitForMusic(player);
  std::printf("level_growth_kib %.1f KiB\n", (UsedKib() - before) / levels);
}

/// Measures the waiting times of a player in real time: for the title, the level, and the first move. On the
/// second run the player already exists, and only the title is measured.
void MeasureStart(const std::string& dataFolder, const std::string& ownFolder, Clock::time_point start) {
  const bool comesBack = std::filesystem::exists(ownFolder + "/kept");
  PlayedGame player(dataFolder, ownFolder, 0);
  const auto tell = [&](const char* figure) {
    std::printf("%s %.0f ms\n", figure, MillisecondsSince(start));
    start = Clock::now();
  };
  player.OpenTitle();
  tell(comesBack ? "title_return_ms" : "title_start_ms");
  if (comesBack) return;
  player.SelectLevel(PlainLevel);
  player.OpenLevel();
  tell("level_start_ms");
  player.WaitForMove();
  tell("level_first_move_ms");
}

}  // namespace

int main(int count, char** arguments) {
  const std::string dataFolder = count > 1 ? arguments[1] : "data";
  if (count > 4 && arguments[2] == std::string("--start")) {
    MeasureStart(dataFolder, arguments[3], Clock::time_point(Clock::duration(std::atoll(arguments[4]))));
    return 0;
  }
  const OwnFolder own;
  {
    PlayedGame player(dataFolder, own.Path, FrameSeconds);
    player.OpenTitle();
    for (int i = 2; i < count; ++i) {
      player.SelectLevel(arguments[i]);
      MeasureFrames(player, fmt::format("level_{}", arguments[i]), 2000);
    }
    if (count > 2) return 0;
    player.SelectLevel(BusiestLevel);
    MeasureFrames(player, "level", 6000);
    player.SelectLevel(PlainLevel);
    player.BeginLevel();
    MeasureAnswers(player);
    MeasureMemory(player);
  }
  // Measures the first two starts of a new player, each in a new process. The art is cached now.
  std::filesystem::remove_all(own.Path / "kept");
  std::fflush(stdout);
  for (int i = 0; i < 2; ++i) {
    const std::string again = fmt::format("'{}' '{}' --start '{}' {}", arguments[0], dataFolder,
                                          own.Path.string(), Clock::now().time_since_epoch().count());
    if (std::system(again.c_str()) != 0) return 1;
  }
  return 0;
}
