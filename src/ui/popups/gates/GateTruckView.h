#pragma once

#include "engine/animation/Animator.h"

/// The truck that drives along a gate's marks. Its animation moves the picture inside the container from one
/// mark to the next; the container follows when it has arrived.
class GateTruckView : public Component {
 public:
  static constexpr const char* ClassName = "GateTruckView";
  using Action = std::function<void()>;
  static inline const int StateIdle = Animator::Hash("ANIM_GateEnter_Truck_Idle");
  static inline const int StateMove = Animator::Hash("ANIM_GateEnter_Truck_Move");

  Handle<RectTransform> Container;
  Handle<Animator> Animate;

  void Describe(Fields& fields) override;
  /// Beside this place at once, at its own height; a drive that still runs is dropped.
  void RefreshPosition(Vec2 position);
  void MoveToPosition(Vec2 position, Action callback);

 protected:
  void OnEnable() override;

 private:
  void HandleStateExit(int state);

  Action _queuedCompletion;
  Subscription _exits;
};
