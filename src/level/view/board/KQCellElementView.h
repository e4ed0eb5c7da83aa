#pragma once

#include "engine/animation/Curve.h"
#include "level/view/board/CellElementView.h"
#include "level/view/board/ElementAnimationOptions.h"
#include "presentation/skeletons/SpineDisplayAdapter.h"

class BoneFollower;
class VFXView;

/// The game's view of one element: a skeleton, or a sprite where the element has no rig. Whoever animates an
/// element does it through the requests here, so that the same rules hold for all.
class KQCellElementView : public CellElementView {
 public:
  static constexpr const char* ClassName = "KQCellElementView";
  /// What shows that element now, or null.
  static KQCellElementView* Of(const ElementContainerPtr& element) {
    return element ? dynamic_cast<KQCellElementView*>(element->GetView()) : nullptr;
  }
  using Animation = ElementAnimationOptions;
  using State = ElementStateOptions;
  using Action = std::function<void()>;

  // For `Reorder`. Without an override: -1.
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
  /// For one that was deleted while it went off: it is gone then, without clearing on top.
  void EndLeaving();
  /// In the world, wherever its animation has moved it.
  Vec3 MiddleOfPicture() const;
  bool IsUsingASkeletonAsset() const { return ActiveDisplayAdapter == SpineAdapter; }

  /// The completion runs when the animation ends, is interrupted or can't play, but never when the rules drop
  /// the request. Use `SettleOnce` where something waits for it.
  void QueueAnimation(Animation animation, Action completion = {});
  void QueueAnimation(Animation animation, SpineAnimationOverrides overrides, Action completion = {});
  /// One request: the first one's rules count.
  void QueueAnimations(const std::vector<Animation>& animations, Action completion = {});
  /// Repeats while nothing else is asked for. One a priority.
  void AddPersistantAnimation(Animation animation, bool immediate);
  void RemovePersistantAnimation(Animation animation, bool immediate);
  /// Holds the first one's last pose. Until the second is asked for, all else is dropped.
  void DoFirstWithPauseUntilSecondSpineAnimation(Animation first, Animation second);
  /// Calls the action when the last copy is called or dropped, whichever is first.
  static Action SettleOnce(Action action);

  /// Replaces the other layer or direction. False when the rig lacks the state or shows it already.
  bool AddState(State state);
  bool RemoveState(State state, bool addPersistantIdle);
  static const std::vector<State>& LayeredStates();
  static const std::vector<State>& DirectionalStates();
  static State GetElementStateForSquareDirection(int direction);

  /// A fall begins, or ends.
  void Move(bool isStart, int direction);
  void AnimateSwapSuccess(WatcherPtr watcher);
  /// For `StartMovement` of this view.
  Routine SwapFailMovementAnimation(Handle<CellElementView> other, float duration);
  /// For its `StartRoutine`.
  Routine SwapFailSquishAnimation(float duration);

  /// It goes for another reason than a match.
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
  /// Ends the effects that follow the skeleton.
  void ClearVFX();
  Routine SlideToCell(WatcherPtr watcher);

  /// Plays its end; then it goes back to the pool.
  bool _isLeaving = false;
  std::string _lastEnumId;
  std::string _lastAnimId;
  /// Those that follow the skeleton, by key.
  OrderedMap<std::string, Handle<VFXView>> _activeVFXViews;
};
