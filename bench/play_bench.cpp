// What a frame costs while pieces fall, how many quick swipes become swaps, how soon the waiting level
// answers a touch, what each further level leaves in memory (LEVELS of them), and the time from the start of
// the program to a level that can be played.
#include <malloc.h>

#include <cstdio>
#include <cstdlib>

#include "Figures.h"
#include "app/GamePlayer.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/match3/input/SwapInputWorker.h"

namespace {

double UsedKib() {
  const struct mallinfo2 memory = mallinfo2();
  return static_cast<double>(memory.uordblks + memory.hblkhd) / 1024;
}

EngineOptions MakeOptions(const std::string& dataFolder, const std::string& ownFolder) {
  EngineOptions options = GamePlayer::MakeOptions();
  options.DataFolder = dataFolder;
  options.PersistentFolder = ownFolder + "/kept";
  options.CacheFolder = ownFolder + "/cache";
  options.FixedFrameTime = 1 / 60.0f;
  return options;
}

/// By the real clock, as a player would wait: until the level is shown, and until its opening lets a piece be
/// moved.
[[noreturn]] void Start(EngineOptions options, Clock::time_point start) {
  options.FixedFrameTime = 0;
  GamePlayer player(std::move(options));
  player.Game->GetScenes().Load("SplashScene");
  const auto isShown = [&] {
    const LevelSceneController* scene = player.Scene();
    return scene && scene->ViewBuilder.Controller->IsReady() &&
           !BaseSceneTransitionController::IsTransitioning();
  };
  const auto waitFor = [&](const char* figure, const auto& isReached) {
    while (!isReached()) {
      if (MillisecondsSince(start) > 20000) _exit(1);
      player.Game->RunFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    std::printf("%s %.0f ms\n", figure, MillisecondsSince(start));
  };
  waitFor("level_start_ms", isShown);
  waitFor("level_first_move_ms", [&] { return player.MayPlayerMove(); });
  std::fflush(stdout);
  _exit(0);
}

/// From the frame with the touch to the answer of the level's own thread, which was asleep.
double MeasureAnswer(GamePlayer& player) {
  const CellContainerPtr cell = player.Game->FindComponent<BoardView>()->GetAllCellViews().front();
  const Vec3 place = cell->CellCollider->GetTransform().Position();
  LevelViewUpdateResponder& answers = *player.Scene()->SessionBuilder.GetUpdater();
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  const auto start = Clock::now();
  player.Game->GetInput().PushTouch(0, TouchPhase::Began, Camera::Main()->WorldToScreen(place).XY());
  player.Game->RunFrame();
  while (!answers.HasPackagesForPickup() && MillisecondsSince(start) < 1000) {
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

/// One quick swipe over the border to a neighbour, by the real clock. True when the level took it for a swap,
/// whether something matched or not.
bool Flick(GamePlayer& player, CellPosition from, CellPosition to, double milliseconds) {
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
  for (bool isDown = true; !isSwap && MillisecondsSince(begin) < 1000;) {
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

/// Of swipes in all directions, from hasty to calm.
double ShareOfAnsweredFlicks(GamePlayer& player) {
  constexpr CellPosition ways[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
  int answered = 0, count = 0;
  for (double milliseconds = 20; milliseconds <= 100; milliseconds += 10) {
    for (const CellPosition way : ways) {
      const CellPosition from{4, 4};
      answered += Flick(player, from, {from.A + way.A, from.B + way.B}, milliseconds) ? 1 : 0;
      ++count;
      if (!player.RunUntil([&] { return player.MayPlayerMove(); })) return 0;
    }
  }
  return 100.0 * answered / count;
}

}  // namespace

int main(int count, char** arguments) {
  const std::string dataFolder = count > 1 ? arguments[1] : "data";
  if (count > 3) {
    Start(MakeOptions(dataFolder, arguments[2]),
          Clock::time_point(Clock::duration(std::atoll(arguments[3]))));
  }
  const std::string ownFolder =
      std::filesystem::temp_directory_path() / ("play-bench-" + std::to_string(getpid()));

  std::vector<double> times;
  {
    GamePlayer player(MakeOptions(dataFolder, ownFolder));
    if (!player.StartFirstLevel()) return 1;
    while (times.size() < 6000) {
      const Handle<LevelSceneController> level = player.Scene();
      if (!player.MakeMove()) return 1;
      // Only what moves counts, and not the change to the next level.
      while (level && !player.MayPlayerMove()) {
        const auto start = Clock::now();
        player.Game->RunFrame();
        times.push_back(MillisecondsSince(start));
        // The level's own thread would have the rest of the frame.
        std::this_thread::sleep_for(std::chrono::microseconds(200));
      }
      if (!player.RunUntil([&] { return player.MayPlayerMove() || player.IsOnMap(); })) return 1;
      if (!level && !player.PlayAgain()) return 1;
      if (!player.RunUntil([&] { return player.MayPlayerMove(); })) return 1;
    }

    std::printf("flicks_answered %.0f %%\n", ShareOfAnsweredFlicks(player));
    std::vector<double> answers;
    while (answers.size() < 50) {
      answers.push_back(MeasureAnswer(player));
      if (!player.RunUntil([&] { return player.MayPlayerMove(); })) return 1;
    }
    std::printf("touch_to_answer_ms_median %.3f ms\n", At(answers, 0.5));
    std::printf("touch_to_answer_ms_p99 %.3f ms\n", At(answers, 0.99));

    // The first ones fill what is kept on purpose: art, pools, texts.
    const char* wanted = std::getenv("LEVELS");
    const int levels = wanted ? std::atoi(wanted) : 20;
    double before = 0;
    for (int i = 0; i < levels + 5; ++i) {
      if (i == 5) before = UsedKib();
      if (!player.PlayAgain()) return 1;
    }
    std::printf("level_growth_kib %.1f KiB\n", (UsedKib() - before) / levels);
  }
  std::printf("level_frame_ms_median %.3f ms\n", At(times, 0.5));
  std::printf("level_frame_ms_p99 %.3f ms\n", At(times, 0.99));

  // The art is rasterised and kept by now: a second start.
  std::fflush(stdout);
  const std::string again = fmt::format("'{}' '{}' '{}' {}", arguments[0], dataFolder, ownFolder,
                                        Clock::now().time_since_epoch().count());
  const int result = std::system(again.c_str());
  std::filesystem::remove_all(ownFolder);
  if (result != 0) return 1;
}
