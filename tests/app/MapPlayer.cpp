/*
 * Opens the map scene with log lines collected and a film running, and brings it to rest by
 * sending open popups back until the map has been quiet for sixteen frames in a row.
 */
#include "MapPlayer.h"

#include "WordsOnScreen.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "presentation/popups/KQPopupAccessor.h"

MapPlayer::MapPlayer(EngineOptions options) : GamePlayer(std::move(options)) {
  Game->AddService<WordsOnScreen>(*Game);
  LogControl::AddTarget(Log);
}

MapPlayer::~MapPlayer() {
  LogControl::RemoveTarget(Log);
}

bool MapPlayer::OpenMap() {
  Game->GetScenes().Load(KQConstants::MapSceneName);
  if (!RunUntil([&] { return IsOnMap(); })) return false;
  _film.Start(*Game);
  return ComeToRest();
}

bool MapPlayer::ComeToRest() {
  int quietFrames = 0;
  return RunUntil([&] {
    const PopupController& popups = *KQPopupAccessor::Instance();
    Popup* popup = popups.GetActivePopup();
    if (popup && !popup->IsOpening) popup->GoBack();
    // The dimmer behind popups fades out after they have closed.
    const bool isQuiet = IsOnMap() && !popups.IsActive() && !popups.IsBlockedFromDisplaying();
    // One busy frame restarts the count, so a popup that follows another is caught too.
    quietFrames = isQuiet ? quietFrames + 1 : 0;
    return quietFrames > 15;
  });
}
