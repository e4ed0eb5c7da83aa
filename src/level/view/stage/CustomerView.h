#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/EngineObject.h"
#include "level/match3/stages/CustomerPresetsProfile.h"
#include "presentation/animation/IDisplayAdapter.h"

/// A character on the stage: its place and its movement. Subclassed by the game.
class CustomerView : public Component {
 public:
  using Action = std::function<void()>;
  /// Not at the counter yet.
  static constexpr int QueuedStageLocation = -1;
  /// Served; leaves the stage.
  static constexpr int CompletedStageLocation = -2;

  int StageLocation() const { return Location; }
  void SetStageLocation(int location) {
    Location = location;
    SetLocation(location);
  }
  /// Called after `Location` has changed, to update the appearance.
  virtual void SetLocation(int location);
  /// If the character is already walking, this changes its target, adds the duration and replaces the action.
  virtual void MoveTo(bool isIn, Vec3 toPosition, float duration, float multiplier, Action action);
  virtual Routine Move();
  /// Name of the ordered element preset.
  std::string GetOrderName() const { return CustomerData ? CustomerData->ElementName : ""; }
  bool IsMoving() const { return _isMoving; }

  /// The display that is currently visible.
  std::shared_ptr<IDisplayAdapter> ActiveDisplayAdapter;
  std::shared_ptr<const CustomerPreset> CustomerData;
  std::string UniqueCharacterId;
  bool HasFinishedWalkingToOrderSpotAnimation = false;
  bool HasStartedDeliveryCompletionAnimation = false;
  bool HasOrderBeFulfilled = false;
  /// Last place at the counter, or -1.
  int OrderingPosition = -1;
  /// A place at the counter, or one of the constants above.
  int Location = QueuedStageLocation;

 private:
  Routine Walk();

  float _activeDuration = 0;
  Vec3 _oldFromPosition, _activeToPosition;
  double _startTime = 0;
  bool _isMoving = false;
  Action _moveAction;
};
