/*
 * Runs a view's animations as a chain: `Display` plays the opening state, and the animator's exit
 * events lead to the closing state or to `Complete`. Disabling the view also ends in `Complete`,
 * which runs the stored action at most once. The second part moves items frame by frame in a
 * routine.
 */
#include "presentation/controls/BaseAnimatedBehavior.h"

#include "engine/core/Engine.h"
#include "framework/core/SafeInvoke.h"

void BaseAnimatedBehavior::Describe(Fields& fields) {
  fields("Animate", Animate);
  fields("HasCloseAnimation", HasCloseAnimation);
  fields("DelayCloseTime", DelayCloseTime);
}

void BaseAnimatedBehavior::OnFirstFrame() {
  InitializeAnimator();
  OnStart();
}

// Called on the first frame and again by each `Display`, so overrides must tolerate repetition.
void BaseAnimatedBehavior::InitializeAnimator() {
  if (Animate) _exits = Animate->StateExit.Listen([this](int state) { HandleStateExit(state); });
}

void BaseAnimatedBehavior::Display(Action completion) {
  InitializeAnimator();
  OnCloseCompletion = std::move(completion);
  // Without a running animator the display would never end.
  if (!IsRunning() || !Animate) return Complete();
  Animate->Play(StateOpen);
}

void BaseAnimatedBehavior::HandleStateExit(int state) {
  if (state == StateOpen && HasCloseAnimation) {
    Delay([this] { Animate->Play(StateClose); }, DelayCloseTime);
  } else if (state == StateOpen || state == StateClose) {
    Complete();
  }
}

void BaseAnimatedBehavior::Complete() {
  // Cleared before the call, because the action may start the next display.
  SafeInvoke(std::exchange(OnCloseCompletion, nullptr));
}

namespace {

// After 0.5 s of a 2 s move the item is a quarter of the way. A duration of 0 places it
// immediately. If the item disappears, the completion still runs.
Routine Move(Handle<Transform> item, Vec3 to, float duration, std::function<void()> onCompletion,
             float delay) {
  const FrameTime& time = Engine::Current().Time();
  const Vec3 from = item->Position();
  const double start = time.Now;
  while (item && duration > 0 && !item->Position().IsNear(to)) {
    const float share = static_cast<float>(time.Now - start) / duration;
    if (share >= 1) break;
    item->SetPosition(Lerp(from, to, share));
    co_await NextFrame();
  }
  if (item) item->SetPosition(to);
  if (delay > 0) co_await Seconds(delay);
  SafeInvoke(onCompletion);
}

}  // namespace

void AnimatedBehavior::MoveItem(Transform& item, Vec3 toPosition, float duration, Action onCompletion,
                                float delayBeforeCompletion) {
  StartRoutine(Move(&item, toPosition, duration, std::move(onCompletion), delayBeforeCompletion));
}
