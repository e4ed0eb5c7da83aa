/*
 * Drives the skeleton of a hand by state number. The first call of InitializePointer sets up the
 * view, and later calls only switch the animation. Converting a state to its animation name also
 * turns and mirrors the hand, so the conversion has side effects. The number is an index into both
 * name tables, so they must keep the order of the enum.
 */
#include "guidance/tutorials/AnimatedTutorialPointer.h"

#include "engine/resources/ObjectLink.h"

namespace {
constexpr const char* Names[] = {"Pointing",    "SwipingLeft",           "SwipingRight",        "SwipingUp",
                                 "SwipingDown", "PointingAcrossToRight", "PointingAcrossToLeft"};
constexpr float TimeUntilAppearance = 0.2f;
}  // namespace

void AnimatedTutorialPointer::Describe(Fields& fields) {
  SimpleSpineView::Describe(fields);
  fields("PointerButton", PointerButton);
}

void AnimatedTutorialPointer::InitializePointer(State state) {
  if (IsInitialized()) return ChangeAnimationTo(state);
  // A scale of zero hides the hand, and it is also how Convert recognises the first appearance.
  if (Transform* hand = SpineAdapter->GetTransform()) hand->SetLocalScale(0);
  SimpleSpineViewInitData data;
  data.UniqueId = "pointer";
  data.AnimationType = AnimationEnum{Names, std::size(Names)};
  data.StartingAnimation = static_cast<int>(state);
  data.ConvertAnimToString = [this](int animation) { return Convert(animation); };
  Initialize(std::move(data));
}

void AnimatedTutorialPointer::ChangeAnimationTo(State state) {
  SpineAdapter->RemoveAllPersistantAnimations();
  SpineAdapter->AddPersistantAnimation(static_cast<int>(state), true);
}

std::string AnimatedTutorialPointer::Convert(int state) {
  static constexpr const char* Animations[] = {"hand_point",   "hand_swipe_L", "hand_swipe_R", "hand_swipe_U",
                                               "hand_swipe_D", "hand_point",   "hand_point"};
  Transform* hand = SpineAdapter->GetTransform();
  // A state outside the table leaves the rotation and scale as they are.
  if (!hand || state < 0 || static_cast<size_t>(state) >= std::size(Animations)) return "hand_point";
  float turn = 0;
  Vec3 scale{1, 1, 1};
  // The picture of the hand points up and slightly to the left.
  if (static_cast<State>(state) == State::PointingAcrossToRight) turn = 128, scale = {1, -1, 1};
  if (static_cast<State>(state) == State::PointingAcrossToLeft) turn = -90, scale = {-1, -1, 1};
  hand->SetLocalRotation(turn);
  // On the first appearance the rotation applies at once, but the scale follows after 0.2 seconds.
  // The handle covers a hand that is destroyed in between.
  if (hand->LocalScale().IsNear({})) {
    Delay(
        [place = Handle(hand), scale] {
          if (place) place->SetLocalScale(scale);
        },
        TimeUntilAppearance);
  } else {
    hand->SetLocalScale(scale);
  }
  return Animations[state];
}
