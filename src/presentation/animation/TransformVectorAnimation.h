#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/animation/Curve.h"
#include "engine/core/Geometry.h"
#include "engine/core/Transform.h"

/// A timed change of one value of a transform. Its owner steps it once a frame until `DidFinish`. A kind says
/// which value.
class TransformVectorAnimation {
 public:
  using Action = std::function<void()>;

  /// Without a start value it begins where the transform is at the first step; without a curve it eases in
  /// and out.
  TransformVectorAnimation(std::optional<Vec3> from, Vec3 to, float duration, std::string key = "",
                           ::Curve curve = {});
  virtual ~TransformVectorAnimation() = default;

  void StartOnTransform(Transform* transform) { ToBeAnimatedTransform = transform; }
  void DoUpdate();
  /// What was moved now belongs to another: from here on only the time runs, and the completion.
  virtual void Detach() { ToBeAnimatedTransform = nullptr; }

  bool DidFinish = false;
  float Duration = 0;
  std::optional<Vec3> FromValue;
  Vec3 ToValue;
  Action Start;
  Action Completion;
  /// Run the completion once at `EarlyCompletionDelay` instead of at the end.
  bool ShouldRunCompletionBeforeFinish = false;
  float EarlyCompletionDelay = 0;
  ::Curve Curve;
  bool DidStart = false;
  double StartAnimationTime = 0;
  /// Names the transform that the owner binds.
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

/// Changes nothing and takes its time.
class WaitAnimation : public TransformVectorAnimation {
 public:
  explicit WaitAnimation(float duration) : TransformVectorAnimation(Vec3{}, Vec3{}, duration) {}
};
