#pragma once

#include "Film.h"
#include "GamePlayer.h"
#include "LogLines.h"
#include "WordsOnScreen.h"

/// Fixture for tests on the map of the shipped game.
class MapPlayer : public testing::Test, protected GamePlayer {
 protected:
  explicit MapPlayer(EngineOptions options = MakeOptions()) : GamePlayer(std::move(options)) {
    Game->AddService<WordsOnScreen>(*Game);
    LogControl::AddTarget(Log);
  }
  ~MapPlayer() override { LogControl::RemoveTarget(Log); }

  bool OpenMap() {
    Game->GetScenes().Load(KQConstants::MapSceneName);
    if (!RunUntil([&] { return IsOnMap(); })) return false;
    _film.Start(*Game);
    return ComeToRest();
  }
  /// Closes all popups. Returns true once none has appeared for half a second.
  bool ComeToRest() {
    int quietFrames = 0;
    return RunUntil([&] {
      const PopupController& popups = *KQPopupAccessor::Instance();
      Popup* popup = popups.GetActivePopup();
      if (popup && !popup->IsOpening) popup->GoBack();
      // The dimmer behind popups fades out after they have closed.
      const bool isQuiet = IsOnMap() && !popups.IsActive() && !popups.IsBlockedFromDisplaying();
      quietFrames = isQuiet ? quietFrames + 1 : 0;
      return quietFrames > 15;
    });
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  Film _film;
};
