/*
 * Moves a value from a start to an end: `DoUpdate` computes the progress, and subclasses write the
 * result in `EditVectorTo` and supply a missing start in `ReadVector`. Time counts from the first
 * update, not from construction, so an animation can wait in a queue. The completion runs at most
 * once, early or at the end.
 */
#include "presentation/animation/TransformVectorAnimation.h"

#include "engine/core/Engine.h"

TransformVectorAnimation::TransformVectorAnimation(std::optional<Vec3> from, Vec3 to, float duration,
                                                   std::string key, ::Curve curve)
    : Duration(duration),
      FromValue(from),
      ToValue(to),
      Curve(std::move(curve)),
      ToBeAnimatedKey(std::move(key)) {}

void TransformVectorAnimation::DoUpdate() {
  const double now = Engine::Current().Time().Now;
  if (!DidStart) {
    DidStart = true;
    StartAnimationTime = now;
    if (Curve.IsEmpty()) Curve = ::Curve::EaseInOut(0, 0, 1, 1);
    // Read this late so that it includes changes made by earlier animations.
    if (!FromValue) FromValue = ReadVector();
    if (Start) Start();
  }
  const float elapsed = static_cast<float>(now - StartAnimationTime);
  // Jumps to the end at once and avoids a division by zero.
  if (Duration <= 0) {
    EditVectorTo(ToValue);
  } else {
    // With a duration of 2, the curve is evaluated at 0.25 after 0.5 seconds.
    EditVectorTo(Lerp(*FromValue, ToValue, Curve.Evaluate(Clamp01(elapsed / Duration))));
  }
  DidFinish = Duration <= 0 || elapsed >= Duration;
  if (DidFinish || (ShouldRunCompletionBeforeFinish && elapsed >= EarlyCompletionDelay)) Complete();
}

void TransformVectorAnimation::Complete() {
  // The flag is set before the call, so later updates can't repeat it.
  if (std::exchange(_didComplete, true) || !Completion) return;
  Completion();
}

void PositionAnimation::EditVectorTo(Vec3 value) {
  if (!ToBeAnimatedTransform) return;
  if (IsLocalValue) {
    ToBeAnimatedTransform->SetLocalPosition(value);
  } else {
    ToBeAnimatedTransform->SetPosition(value);
  }
}

Vec3 PositionAnimation::ReadVector() const {
  if (!ToBeAnimatedTransform) return {};
  return IsLocalValue ? ToBeAnimatedTransform->LocalPosition() : ToBeAnimatedTransform->Position();
}

void ScaleAnimation::EditVectorTo(Vec3 value) {
  if (ToBeAnimatedTransform) ToBeAnimatedTransform->SetLocalScale(value);
}

Vec3 ScaleAnimation::ReadVector() const {
  return ToBeAnimatedTransform ? ToBeAnimatedTransform->LocalScale() : Vec3{};
}
