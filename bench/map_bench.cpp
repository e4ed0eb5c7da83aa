// Frame time while the map scrolls, and the time until the map can be touched after a level.
#include <cstdio>

#include "PlayedGame.h"
#include "engine/widgets/ScrollView.h"
#include "ui/map/MapSceneController.h"

namespace {

/// Measures the frames while the map scrolls from one end to the other and back.
void MeasureFrames(PlayedGame& player) {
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

void OpenMap(PlayedGame& player) {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  player.WaitFor("the map", [&] { return player.IsOnMap(); });
}

}  // namespace

int main(int count, char** arguments) {
  const std::string dataFolder = count > 1 ? arguments[1] : "data";
  const OwnFolder own;
  {
    PlayedGame player(dataFolder, own.Path, 1 / 60.0f);
    player.OpenTitle();
    OpenMap(player);
    MeasureFrames(player);
  }
  // Frame time 0: the game runs in real time, to measure how long a player waits.
  PlayedGame player(dataFolder, own.Path, 0);
  player.OpenTitle();
  OpenMap(player);
  player.SelectLevel("01");
  player.BeginLevel();
  player.Move();
  const auto start = Clock::now();
  OpenMap(player);
  std::printf("map_return_ms %.0f ms\n", MillisecondsSince(start));
}
