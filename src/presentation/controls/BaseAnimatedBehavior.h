#pragma once

#include <functional>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"

/// Base of views that an animator shows and, when there is a state for it, hides again. `Display` reports the
/// end of the whole show.
class BaseAnimatedBehavior : public Component {
 public:
  using Action = std::function<void()>;

  Handle<Animator> Animate;
  /// Set by subclasses, in `InitializeAnimator`.
  int StateOpen = 0, StateClose = 0;
  Action OnCloseCompletion;
  bool HasCloseAnimation = false;
  /// Between the two states.
  float DelayCloseTime = 0;

  void Describe(Fields& fields) override;
  virtual void OnAwake() {}
  virtual void OnStart() {}
  virtual void InitializeAnimator();
  /// A display that is cut off by hiding the view has its completion run too.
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

/// Adds what such views do beside their animator.
class AnimatedBehavior : public BaseAnimatedBehavior {
 public:
  static constexpr const char* ClassName = "AnimatedBehavior";

  /// In a straight line, in the world.
  void MoveItem(Transform& item, Vec3 toPosition, float duration, Action onCompletion,
                float delayBeforeCompletion);
};
