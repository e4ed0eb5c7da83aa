// Processor time of the main thread for the first two seconds of the popup after a win, without drawing to a
// screen. The popup's score counts up, so a text is laid out anew in most frames.
#include <cstdio>

#include "PlayedGame.h"
#include "presentation/popups/LevelEndPopups.h"
#include "service/ThreadTime.h"

namespace {

double MeasurePopup(PlayedGame& player) {
  Popup* popup = LevelEndPopups::OpenWonPopup(1012300, 1234567, 3);
  const auto start = ThreadTime();
  for (int i = 0; i < 120; ++i) player.Game->RunFrame();
  const double used = std::chrono::duration<double, std::milli>(ThreadTime() - start).count();
  popup->Object().Destroy();
  player.Game->RunFrame();
  return used;
}

}  // namespace

int main(int count, char** arguments) {
  const OwnFolder own;
  PlayedGame player(count > 1 ? arguments[1] : "data", own.Path, 1 / 60.0f);
  player.OpenTitle();
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  player.WaitFor("the map", [&] { return player.IsOnMap(); });
  player.SelectLevel("01");
  std::vector<double> times;
  for (int i = 0; i < 9; ++i) times.push_back(MeasurePopup(player));
  std::printf("popup_own_time_ms %.1f ms\n", At(times, 0.5));
}
