#pragma once

#include "engine/animation/Animator.h"

/// The truck that drives along a gate's bosses. The animation moves the picture within the container; the
/// container follows on arrival.
class GateTruckView : public Component {
 public:
  static constexpr const char* ClassName = "GateTruckView";
  using Action = std::function<void()>;
  static inline const int StateIdle = Animator::Hash("ANIM_GateEnter_Truck_Idle");
  static inline const int StateMove = Animator::Hash("ANIM_GateEnter_Truck_Move");

  Handle<RectTransform> Container;
  Handle<Animator> Animate;

  void Describe(Fields& fields) override;
  /// Moves the truck to this position immediately, but keeps its vertical coordinate. Cancels a running
  /// drive.
  void RefreshPosition(Vec2 position);
  void MoveToPosition(Vec2 position, Action callback);

 protected:
  void OnEnable() override;

 private:
  void HandleStateExit(int state);

  Action _queuedCompletion;
  Subscription _exits;
};
