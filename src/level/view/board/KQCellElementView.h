#pragma once

#include "engine/animation/Curve.h"
#include "level/view/board/CellElementView.h"
#include "level/view/board/ElementAnimationOptions.h"
#include "presentation/skeletons/SpineDisplayAdapter.h"

class BoneFollower;
class VFXView;

/// This game's view of one element: a skeleton, or a sprite if the element has no rig. Request animations
/// through the functions below, which apply the priority rules.
class KQCellElementView : public CellElementView {
 public:
  static constexpr const char* ClassName = "KQCellElementView";
  /// Returns the view that shows this element now, or null.
  static KQCellElementView* Of(const ElementContainerPtr& element) {
    return element ? dynamic_cast<KQCellElementView*>(element->GetView()) : nullptr;
  }
  using Animation = ElementAnimationOptions;
  using State = ElementStateOptions;
  using Action = std::function<void()>;

  // Order numbers for `Reorder`. -1: no override.
  static constexpr int OnBoardAnimationOrder = 0;
  static constexpr int AboveBoardNormalAnimationOrder = 1;
  static constexpr int AboveBoardSpecialAnimationOrder = 2;

  void Describe(Fields& fields) override;
  void LoadAsset(const CellElementPtr& element) override;
  bool Initialize() override;
  void Clean() override;
  void SetAlpha(float alpha) override;
  void Reorder(const CellContainerPtr& cell, const ElementContainer* container, int overrideNumber) override;
  void DestroyAnimation(const CellElementPtr& element, float duration) override;
  /// Returns the view to the pool without waiting for its clear animation. No effect unless the element is
  /// being removed.
  void EndLeaving();
  /// World position of the picture's centre, including the current animation.
  Vec3 MiddleOfPicture() const;
  bool IsUsingASkeletonAsset() const { return ActiveDisplayAdapter == SpineAdapter; }

  /// The completion runs when the animation ends, is interrupted or can't be played, but not if the priority
  /// rules drop the request. Use `SettleOnce` if something waits for it.
  void QueueAnimation(Animation animation, Action completion = {});
  void QueueAnimation(Animation animation, SpineAnimationOverrides overrides, Action completion = {});
  /// Plays the animations in sequence, as one request. The priority rules of the first one apply.
  void QueueAnimations(const std::vector<Animation>& animations, Action completion = {});
  /// Sets the idle animation for its priority. While no other animation is requested, the idle animation with
  /// the highest priority is repeated.
  void AddPersistantAnimation(Animation animation, bool immediate);
  void RemovePersistantAnimation(Animation animation, bool immediate);
  /// Plays the first animation and holds its last pose until the second one is requested. Drops other
  /// requests meanwhile.
  void DoFirstWithPauseUntilSecondSpineAnimation(Animation first, Animation second);
  /// Returns a callback that runs the action once: when it is first called or, if it is never called, when
  /// its last copy is destroyed.
  static Action SettleOnce(Action action);

  /// Replaces the current layer or direction state. Returns false if the rig lacks the new state.
  bool AddState(State state);
  bool RemoveState(State state, bool addPersistantIdle);
  static const std::vector<State>& LayeredStates();
  static const std::vector<State>& DirectionalStates();
  static State GetElementStateForSquareDirection(int direction);

  /// Notifies the view that a fall starts or ends.
  void Move(bool isStart, int direction);
  void AnimateSwapSuccess(WatcherPtr watcher);
  /// Pass it to `StartMovement` of this view.
  Routine SwapFailMovementAnimation(Handle<CellElementView> other, float duration);
  /// Pass it to `StartRoutine` of this view.
  Routine SwapFailSquishAnimation(float duration);

  /// The element is removed for another reason than a match.
  bool IsMarkedForSpecialDestruction = false;
  std::shared_ptr<SpineDisplayAdapter> SpineAdapter = std::make_shared<SpineDisplayAdapter>();
  std::shared_ptr<SpriteDisplayAdapter> SpriteAdapter = std::make_shared<SpriteDisplayAdapter>();
  Handle<::BoneFollower> BoneFollower;
  Curve SwapAnimationCurve;
  /// 0 or less: 0.06 s.
  float SwapAnimationDuration = 0;

 protected:
  void OnFirstFrame() override { SpineAdapter->OnStart(); }

 private:
  bool LoadSkeleton(const CellElement& element);
  void LoadImage(const CellElement& element);
  void OnAnimationStart(const SpineAnimationIdPtr& id);
  void PlayAnimationVfx(const SpineAnimationData& data, const std::string& key);
  /// Stops the effects that follow the skeleton.
  void ClearVFX();
  Routine SlideToCell(WatcherPtr watcher);

  /// The removal animation is running; the view then returns to the pool.
  bool _isLeaving = false;
  std::string _lastEnumId;
  std::string _lastAnimId;
  /// Effects that follow the skeleton, by key.
  OrderedMap<std::string, Handle<VFXView>> _activeVFXViews;
};
