/*
 * Plays a skeleton animation over the screen and lets the scene change after a fixed time instead
 * of at the animation's end. `SetUp` prepares the skeleton once, from the first frame or from
 * `Play`, whichever comes first. `Exit` relies on that setup and passes its action on as the
 * completion of the opening animation.
 */
#include "presentation/scenes/SpecialLeaveTransitionView.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

/// Area covered by the leaves at scale 1.
constexpr Vec2 CoveredSize{740, 960};

std::string AnimToString(int animation) {
  switch (static_cast<SpecialLeaveTransitionView::Animations>(animation)) {
    case SpecialLeaveTransitionView::Animations::In:
      return "leaf_transition_in";
    case SpecialLeaveTransitionView::Animations::Idle:
      return "leaf_transition_idle";
    case SpecialLeaveTransitionView::Animations::Out:
      return "leaf_transition_out";
  }
  return "";
}

}  // namespace

void SpecialLeaveTransitionView::Describe(Fields& fields) {
  BaseTransitionView::Describe(fields);
  fields("Simple", Simple, FieldRule::Required);
  fields("Status", Status, FieldRule::Required);
}

void SpecialLeaveTransitionView::SetUp() {
  if (std::exchange(_isInitialized, true)) return;
  // Activated first, because `SimpleSpineView` postpones its setup while it isn't running.
  Object().SetActive(true);
  SimpleSpineView::SimpleSpineViewInitData data;
  data.UniqueId = "leaves";
  data.AnimationType = AnimationEnum::Of<Animations>();
  data.StartingAnimation = static_cast<int>(Animations::Idle);
  data.ConvertAnimToString = AnimToString;
  data.SetAlphaZeroAtInitialize = true;
  Simple->Initialize(std::move(data));
}

void SpecialLeaveTransitionView::CoverScreen() {
  const Vec2 size = GetRect()->Size();
  // The larger ratio is used for both axes, so neither side stays uncovered. A size of 1480 x 960
  // gives ratios 2 and 1, hence scale 2; smaller screens keep 1.
  Simple->GetTransform().SetLocalScale(std::max({1.0f, size.X / CoveredSize.X, size.Y / CoveredSize.Y}));
}

void SpecialLeaveTransitionView::Play(Action onAllowedToChangeScene, bool displayImmediately) {
  SetUp();
  CoverScreen();
  if (displayImmediately) {
    Status->Enable(DeviceInfo::ShowDebug());
    // No closing animation runs here, so the skeleton, initialized with alpha zero, must be made
    // visible directly.
    Simple->SetAlphaOne();
    return BaseTransitionView::Play(std::move(onAllowedToChangeScene), true);
  }
  Status->Enable(false);
  BaseAudioManager::PlayAudio(AudioConstants::LEAVES_CLOSE);
  Simple->Play(static_cast<int>(Animations::In), [status = Status] {
    // The indicator may be gone when the animation ends.
    if (status) status->Enable(DeviceInfo::ShowDebug());
  });
  if (onAllowedToChangeScene) Delay(std::move(onAllowedToChangeScene), TimeUntilCovered);
}

void SpecialLeaveTransitionView::Exit(Action onDoneExiting) {
  Status->Enable(false);
  BaseAudioManager::PlayAudio(AudioConstants::LEAVES_OPEN);
  Simple->Play(static_cast<int>(Animations::Out), std::move(onDoneExiting));
}
