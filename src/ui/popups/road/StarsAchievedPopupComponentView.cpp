/*
 * Sets the stars of a level to their final state, or schedules their flights through the caller's
 * delayer and returns how long that takes.
 */
#include "ui/popups/road/StarsAchievedPopupComponentView.h"

#include "engine/resources/ObjectLink.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {
/// Seconds until the star has landed.
constexpr float FlightTime = 1;
}  // namespace

void StarsAchievedPopupComponentView::Describe(Fields& fields) {
  fields("StarAnimators", StarAnimators, FieldRule::Required);
  fields("DelayBeforeAnimation", DelayBeforeAnimation);
  fields("DelayBetweenEach", DelayBetweenEach);
}

float StarsAchievedPopupComponentView::PopulateWithStarsAchieved(bool shouldAnimate, int stars,
                                                                 const Delayer& delayer) {
  float duration = 0;
  for (int i = 0; i < static_cast<int>(StarAnimators.size()); ++i) {
    const Handle<Animator>& star = StarAnimators[i];
    if (!shouldAnimate || i >= stars) {
      star->Play(i < stars ? "On" : "Off");
      continue;
    }
    star->Play("Off");
    const auto land = [i] { BaseAudioManager::PlayAudio("sfx_game_win-popup-stars", "", i); };
    // Copies the handle and the delayer, because this runs after the method has returned. The star
    // may be gone by then, but the sound is still scheduled.
    const auto fly = [star, delayer, land] {
      if (star) star->Play("Activate");
      delayer(land, FlightTime);
    };
    delayer(fly, DelayBeforeAnimation + i * DelayBetweenEach);
    // With the default delays, three stars give 2 + 0.5 + 0.5 = 3 seconds. The third takes off at
    // 2.5 seconds.
    duration += i == 0 ? DelayBeforeAnimation + DelayBetweenEach : DelayBetweenEach;
  }
  return duration;
}
