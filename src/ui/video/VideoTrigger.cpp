/*
 * Keeps a canvas hidden while a video plays, starts the sound when the music setting allows it,
 * and swaps the video for the canvas at the end.
 */
#include "ui/video/VideoTrigger.h"

#include "context/DeviceInfo.h"
#include "engine/audio/AudioSource.h"
#include "engine/resources/ObjectLink.h"
#include "engine/video/VideoPlayer.h"
#include "framework/core/Services.h"
#include "meta/player/PlayerManager.h"
#include "presentation/audio/AudioManager.h"

void VideoTrigger::Describe(Fields& fields) {
  fields("Player", Player, FieldRule::Required);
  fields("CanvasParent", CanvasParent, FieldRule::Required);
  fields("Audio", Audio, FieldRule::Required);
}

void VideoTrigger::OnFirstFrame() {
  if (DeviceInfo::ShowDebug()) return Object().SetActive(false);
  Audio->Object().SetActive(false);
  // The film may finish after this component is gone, hence the test of the handle.
  Player->Finished.ListenForever([self = Handle(this)] {
    if (self) self->Finish();
  });
  CanvasParent->SetActive(false);
}

// The audio object's active state marks that the sound has started. While music is off, the
// setting is read again in each frame.
void VideoTrigger::OnFrame() {
  // The music setting is only known when the services exist.
  if (!Services::Get<PlayerManager>() || !Player->IsRunning() || Audio->Object().IsActive()) return;
  if (AudioManager::IsMusicOn && !AudioManager::IsMusicOn()) return;
  Audio->Object().SetActive(true);
  Audio->Play();
}

void VideoTrigger::Finish() {
  Player->Object().SetActive(false);
  CanvasParent->SetActive(true);
}
