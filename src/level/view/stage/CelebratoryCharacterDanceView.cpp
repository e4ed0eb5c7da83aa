/*
 * Shows the hidden character and plays its entrance followed by a lasting dance, until the dance
 * is stopped. The skeleton view is initialized on the first request only.
 */
#include "level/view/stage/CelebratoryCharacterDanceView.h"

#include "context/DeviceInfo.h"

void CelebratoryCharacterDanceView::OnCreate() {
  SpineAdapter->ApplyDefaultScale(DeviceInfo::GetDefaultScale());
}

void CelebratoryCharacterDanceView::DoCelebrationDance(Action onEnterAnimCompletionAction) {
  // Later calls return at once, and their completion action is dropped.
  if (std::exchange(_hasStarted, true)) return;
  Object().SetActive(true);
  SetAlphaZero();
  const auto enter = [this, completion = std::move(onEnterAnimCompletionAction)] {
    Play(static_cast<int>(State::Enter), completion);
  };
  if (IsInitialized()) return enter();
  SimpleSpineViewInitData data;
  data.UniqueId = "dance";
  data.AnimationType = AnimationEnum::Of<State>();
  data.StartingAnimation = data.PersistantAnimation = static_cast<int>(State::Dance);
  data.ConvertAnimToString = [](int animation) {
    return animation == static_cast<int>(State::Enter) ? "victory_enter" : "victory_dance1";
  };
  data.DoesInterruptAll = true;
  data.SetAlphaZeroAtInitialize = true;
  Initialize(std::move(data), enter);
}

void CelebratoryCharacterDanceView::StopCelebrationDance() {
  // A stop before initialization has no effect and doesn't use up the flag, so a later stop still
  // works.
  if (!IsInitialized() || std::exchange(_hasStopped, true)) return;
  SpineAdapter->RemoveAllPersistantAnimations();
}
