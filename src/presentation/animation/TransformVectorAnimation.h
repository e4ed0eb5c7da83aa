#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/animation/Curve.h"
#include "engine/core/Geometry.h"
#include "engine/core/Transform.h"

/// Changes a value over time, such as the position of a transform. The owner updates it once a frame until
/// `DidFinish`. Subclasses define the value.
class TransformVectorAnimation {
 public:
  using Action = std::function<void()>;

  /// Without a start value it starts at the current value. Without a curve it eases in and out.
  TransformVectorAnimation(std::optional<Vec3> from, Vec3 to, float duration, std::string key = "",
                           ::Curve curve = {});
  virtual ~TransformVectorAnimation() = default;

  void StartOnTransform(Transform* transform) { ToBeAnimatedTransform = transform; }
  void DoUpdate();
  /// Stops changing the transform, which is about to be reused. The time continues, and the completion still
  /// runs.
  virtual void Detach() { ToBeAnimatedTransform = nullptr; }

  bool DidFinish = false;
  float Duration = 0;
  std::optional<Vec3> FromValue;
  Vec3 ToValue;
  Action Start;
  Action Completion;
  /// Runs the completion after `EarlyCompletionDelay` seconds if that is before the end.
  bool ShouldRunCompletionBeforeFinish = false;
  float EarlyCompletionDelay = 0;
  ::Curve Curve;
  bool DidStart = false;
  double StartAnimationTime = 0;
  /// Key of the transform, by which the owner queues animations.
  std::string ToBeAnimatedKey;
  Handle<Transform> ToBeAnimatedTransform;

 protected:
  virtual void EditVectorTo(Vec3 value) {}
  virtual Vec3 ReadVector() const { return {}; }

 private:
  void Complete();
  bool _didComplete = false;
};

class PositionAnimation : public TransformVectorAnimation {
 public:
  PositionAnimation(Vec3 from, Vec3 to, float duration, bool isLocal, std::string key, ::Curve curve = {})
      : TransformVectorAnimation(from, to, duration, std::move(key), std::move(curve)),
        IsLocalValue(isLocal) {}
  PositionAnimation(Vec3 to, float duration, bool isLocal, std::string key, ::Curve curve = {})
      : TransformVectorAnimation({}, to, duration, std::move(key), std::move(curve)), IsLocalValue(isLocal) {}

  bool IsLocalValue = false;

 protected:
  void EditVectorTo(Vec3 value) override;
  Vec3 ReadVector() const override;
};

class ScaleAnimation : public TransformVectorAnimation {
 public:
  ScaleAnimation(Vec3 from, Vec3 to, float duration, std::string key, ::Curve curve = {})
      : TransformVectorAnimation(from, to, duration, std::move(key), std::move(curve)) {}
  ScaleAnimation(Vec3 to, float duration, std::string key, ::Curve curve = {})
      : TransformVectorAnimation({}, to, duration, std::move(key), std::move(curve)) {}

 protected:
  void EditVectorTo(Vec3 value) override;
  Vec3 ReadVector() const override;
};

/// Waits without changing anything.
class WaitAnimation : public TransformVectorAnimation {
 public:
  explicit WaitAnimation(float duration) : TransformVectorAnimation(Vec3{}, Vec3{}, duration) {}
};
