/*
 * Plays one heart of the lives row, using the values of State as animation numbers that Convert
 * turns into names for the rig.
 */
#include "ui/popups/lives/AnimatedHeartView.h"

#include "presentation/audio/BaseAudioManager.h"

std::string AnimatedHeartView::Convert(int animation) {
  return AnimationEnum::Of<State>().NameOf(animation);
}

void AnimatedHeartView::Populate(int numberOfHearts, int heartNumber) {
  SimpleSpineViewInitData data;
  data.UniqueId = "hearts";
  data.AnimationType = AnimationEnum::Of<State>();
  // With 3 lives, heart 3 is full because 3 < 3 is false, and heart 4 is empty.
  data.StartingAnimation =
      static_cast<int>(numberOfHearts < heartNumber ? State::heart_Empty : State::heart_Full);
  data.ConvertAnimToString = Convert;
  Initialize(std::move(data));
}

void AnimatedHeartView::Animate(int numberOfHearts, int heartNumber) {
  // With 3 lives left, only heart 4 breaks.
  if (heartNumber != numberOfHearts + 1) return;
  BaseAudioManager::PlayAudio("sfx_game_heart-lose");
  Play(static_cast<int>(State::heart_Break));
  SpineAdapter->AddPersistantAnimation(static_cast<int>(State::heart_Empty), false);
}
