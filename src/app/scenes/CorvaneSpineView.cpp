/*
 * Plays the logo's opening and sets up its skeleton on the first call, so that later calls only
 * play.
 */
#include "app/scenes/CorvaneSpineView.h"

void CorvaneSpineView::BeginAnimation(Action completionAction) {
  // A replay needs this, since the splash scene deactivates the object after the logo.
  Object().SetActive(true);
  if (!IsInitialized()) {
    SimpleSpineViewInitData data;
    data.UniqueId = "CVLogo";
    data.AnimationType = AnimationEnum::Of<State>();
    data.StartingAnimation = static_cast<int>(State::Open);
    data.ConvertAnimToString = Convert;
    data.SetAlphaZeroAtInitialize = true;
    Initialize(std::move(data));
  }
  Play(static_cast<int>(State::Open), std::move(completionAction));
}
