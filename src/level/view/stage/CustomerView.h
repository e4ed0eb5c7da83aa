#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/EngineObject.h"
#include "level/match3/stages/CustomerPresetsProfile.h"
#include "presentation/animation/IDisplayAdapter.h"

/// Someone on the stage: where they stand and how they walk. Made by the stage's extension when they enter;
/// the game derives it.
class CustomerView : public Component {
 public:
  using Action = std::function<void()>;
  /// Not at the counter: off the screen or next in the queue.
  static constexpr int QueuedStageLocation = -1;
  /// Served and about to leave.
  static constexpr int CompletedStageLocation = -2;

  int StageLocation() const { return Location; }
  void SetStageLocation(int location) {
    Location = location;
    SetLocation(location);
  }
  /// After `Location` was set: what the view changes with it.
  virtual void SetLocation(int location);
  /// While one walks already, only the target changes and the time is added; the newer action counts.
  virtual void MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action);
  virtual Routine Move();
  /// The name of the element preset that they order.
  std::string GetOrderName() const { return CustomerData ? CustomerData->ElementName : ""; }
  bool IsMoving() const { return _isMoving; }

  /// Which of its displays is shown.
  std::shared_ptr<IDisplayAdapter> ActiveDisplayAdapter;
  std::shared_ptr<const CustomerPreset> CustomerData;
  std::string UniqueCharacterId;
  bool HasFinishedWalkingToOrderSpotAnimation = false;
  bool HasStartedDeliveryCompletionAnimation = false;
  bool HasOrderBeFulfilled = false;
  /// The place at the counter where they stood last, or -1.
  int OrderingPosition = -1;
  /// A place at the counter or one of the two above.
  int Location = QueuedStageLocation;

 private:
  Routine Walk();

  float _activeDuration = 0;
  Vec3 _oldFromPosition, _activeToPosition;
  double _startTime = 0;
  bool _isMoving = false;
  Action _moveAction;
};
