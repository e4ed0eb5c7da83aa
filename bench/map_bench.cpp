// What a frame costs while the map scrolls from one end to the other, and how soon it can be touched after a
// level.
#include <cstdio>

#include "Figures.h"
#include "app/GamePlayer.h"
#include "engine/widgets/ScrollView.h"

namespace {

EngineOptions MakeOptions(const std::string& dataFolder, float frameTime) {
  EngineOptions options = GamePlayer::MakeOptions();
  options.DataFolder = dataFolder;
  options.FixedFrameTime = frameTime;
  return options;
}

/// Up and down again, at the pace of a quick finger.
void MeasureFrames(const std::string& dataFolder) {
  GamePlayer player(MakeOptions(dataFolder, 1 / 60.0f));
  player.Game->GetScenes().Load(KQConstants::MapSceneName);
  if (!player.RunUntil([&] { return player.IsOnMap(); })) std::exit(1);
  ScrollView& scroll = *player.Game->FindComponent<MapSceneController>()->SagaMap->ScrollView;
  std::vector<double> times;
  constexpr int frames = 1200;
  for (int i = 0; i < frames; ++i) {
    scroll.SetVerticalPosition(1 - std::abs(1 - 2.0f * static_cast<float>(i) / frames));
    const auto start = Clock::now();
    player.Game->RunFrame();
    times.push_back(MillisecondsSince(start));
  }
  std::printf("map_frame_ms_median %.3f ms\n", At(times, 0.5));
  std::printf("map_frame_ms_p99 %.3f ms\n", At(times, 0.99));
}

/// By the real clock, as a player would wait.
void MeasureReturn(const std::string& dataFolder) {
  GamePlayer player(MakeOptions(dataFolder, 0));
  player.Game->GetScenes().Load(KQConstants::MapSceneName);
  if (!player.RunUntil([&] { return player.IsOnMap(); }) || !player.PlayAgain()) std::exit(1);
  const auto start = Clock::now();
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  if (!player.RunUntil([&] { return player.IsOnMap(); })) std::exit(1);
  std::printf("map_return_ms %.0f ms\n", MillisecondsSince(start));
}

}  // namespace

int main(int count, char** arguments) {
  const std::string dataFolder = count > 1 ? arguments[1] : "data";
  MeasureFrames(dataFolder);
  MeasureReturn(dataFolder);
}
