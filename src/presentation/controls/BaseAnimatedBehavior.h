#pragma once

#include <functional>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

/// Base of views with an opening animation and an optional closing animation. `Display` calls back after the
/// last of them.
class BaseAnimatedBehavior : public Component {
 public:
  using Action = std::function<void()>;

  Handle<Animator> Animate;
  /// Set by subclasses in `InitializeAnimator`.
  int StateOpen = 0, StateClose = 0;
  Action OnCloseCompletion;
  bool HasCloseAnimation = false;
  /// Seconds between the two animations.
  float DelayCloseTime = 0;

  void Describe(Fields& fields) override;
  virtual void OnAwake() {}
  virtual void OnStart() {}
  virtual void InitializeAnimator();
  /// The completion also runs if the view is hidden before the end.
  virtual void Display(Action completion);

 protected:
  void OnCreate() override { OnAwake(); }
  void OnFirstFrame() override;
  void OnDisable() override { Complete(); }

 private:
  void HandleStateExit(int state);
  void Complete();
  Subscription _exits;
};

/// Animated view that can also move items.
class AnimatedBehavior : public BaseAnimatedBehavior {
 public:
  static constexpr const char* ClassName = "AnimatedBehavior";

  /// Moves the item in a straight line, in world coordinates.
  void MoveItem(Transform& item, Vec3 toPosition, float duration, Action onCompletion,
                float delayBeforeCompletion);
};
