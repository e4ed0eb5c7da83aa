#pragma once

#include "GamePlayer.h"
#include "LogLines.h"
#include "app/start/PatientFrames.h"
#include "engine/graphics/Graphics.h"
#include "framework/threading/TaskQueue.h"

/// The shipped game, on its map. With FILM set to a folder, a test leaves four pictures there for each second
/// that the game plays.
class MapPlayer : public testing::Test, protected GamePlayer {
 protected:
  MapPlayer() {
    Game->AddService<PatientFrames>(*Game);
    LogControl::AddTarget(Log);
  }
  ~MapPlayer() override { LogControl::RemoveTarget(Log); }

  bool OpenMap() {
    Game->GetScenes().Load(KQConstants::MapSceneName);
    if (!RunUntil([&] { return IsOnMap(); })) return false;
    StartFilm();
    return ComeToRest();
  }
  /// Leaves everything that covers the map.
  bool ComeToRest() {
    int quietFrames = 0;
    return RunUntil([&] {
      const PopupController& popups = *KQPopupAccessor::Instance();
      Popup* popup = popups.GetActivePopup();
      if (popup && !popup->IsOpening) popup->GoBack();
      // The dimmer takes a moment to go.
      const bool isQuiet = IsOnMap() && !popups.IsActive() && !popups.IsBlockedFromDisplaying();
      quietFrames = isQuiet ? quietFrames + 1 : 0;
      return quietFrames > 15;
    });
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  void StartFilm() {
    const char* folder = std::getenv("FILM");
    if (!folder) return;
    const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
    const auto framesBetween = static_cast<int64_t>(0.25f / Game->Options().FixedFrameTime);
    _film = TaskQueue::AddEveryFrameTask([=, this] {
      const int64_t frame = Game->Time().FrameNumber;
      if (frame % framesBetween != 0) return;
      Game->GetService<Graphics>()->SaveScreenshot(
          fmt::format("{}/{}-{:05}.png", folder, test, frame / framesBetween));
    });
  }
  Subscription _film;
};
