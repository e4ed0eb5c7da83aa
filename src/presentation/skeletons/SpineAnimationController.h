#pragma once

#include "engine/skeleton/AnimationState.h"
#include "framework/core/OrderedMap.h"
#include "presentation/skeletons/SpineAnimationBundle.h"

/// Chooses the animations of a skeleton: queued bundles first, otherwise the persistent bundle with the
/// highest priority in a loop, with transitions between them. Owned by the skeleton's display adapter.
class SpineAnimationController : public std::enable_shared_from_this<SpineAnimationController> {
 public:
  using EndCondition = SpineAnimationBundle::EndCondition;

  SpineAnimationController(std::string rigName, std::shared_ptr<const SkeletonData> asset,
                           std::weak_ptr<AnimationState> state);

  /// Nothing is played before this call.
  void Initialize();
  /// The bundle interrupts the current one, waits, or is dropped, depending on the flags of both. The
  /// completion of a dropped bundle never runs.
  void AddBundle(const SpineAnimationBundlePtr& bundle);
  void QueueBundle(const SpineAnimationBundlePtr& bundle);
  void AddAnimation(std::vector<SpineAnimationIdPtr> ids, bool allowInterrupt, bool allowQueue);
  void AddHoldPoseAnimation(std::vector<SpineAnimationIdPtr> ids, bool allowInterrupt, bool allowQueue,
                            const std::string& optionalEndAnimation = "");
  /// Interrupts any current animation.
  void PlayNextBundle(const SpineAnimationBundlePtr& bundle);

  /// Each priority has one bundle. If immediate is false, a running persistent bundle completes its loop
  /// first.
  void AddPersistantBundleAtPriority(const SpineAnimationBundlePtr& bundle, int priority, bool immediate);
  void RemovePersistantBundleAtPriority(int priority, bool immediate);
  void RemoveAllPersistantAnimations();
  SpineAnimationBundlePtr GetHighestPersistantBundle() const;
  /// Returns -1 if there is none.
  int GetPriorityOfHighestPersistantBundle() const;
  bool IsActiveBundlePersistant() const { return _activeBundle && _activeBundle->IsPersistant; }
  const SpineAnimationBundlePtr& GetActiveBundle() const { return _activeBundle; }

  void AddTransition(SpineTransition transition) { _transitions.push_back(std::move(transition)); }
  void AddTransitions(const std::vector<SpineTransition>& transitions);
  void ForceActiveAnimationToEnd();
  /// Removes the active and queued bundles without running their completions. Persistent bundles remain.
  void CleanBundles();
  std::string GetRigNameForDebug() const { return _rigName.empty() ? "No RigName Set" : _rigName; }
  /// Clears the cache of animations for all rigs. Called on each change of scene.
  static void CleanPersistantData() { _savedSpineAnimatons.Clear(); }

  /// Actions of transitions. All other bundles have their own.
  SpineAnimationBundle::AnimationAction DefaultStartAction, DefaultEndAction;
  bool IsInitialized = false;

 private:
  /// Cached animations by name. `Asset` owns them and must stay alive.
  struct SavedAnimationSet {
    std::shared_ptr<const SkeletonData> Asset;
    OrderedMap<std::string, const SkeletonAnimation*> Animations;
  };

  void CheckQueue();
  static bool CheckIfShouldSkipTransition(const SpineAnimationBundle* last, const SpineAnimationBundle* next);
  bool AttemptTransitionWithNextBundle(const SpineAnimationBundle* next);
  void ContinueActiveBundle();
  bool SetAnimation(const SpineAnimationIdPtr& id);
  const SkeletonAnimation* FindAnimation(const std::string& name);
  void DidEndActiveAnimation(const TrackEntryPtr& entry, bool success);
  void RemoveUnsuccessPersistantBundle(const SpineAnimationBundle& bundle);
  void EndActivePersistantBundle();

  static inline OrderedMap<std::string, SavedAnimationSet> _savedSpineAnimatons;

  std::deque<SpineAnimationBundlePtr> _bundles;
  SpineAnimationBundlePtr _activeBundle;
  std::vector<SpineAnimationBundlePtr> _persistantBundlesByPriority;
  SpineAnimationIdPtr _lastAnimationId;
  SpineAnimationBundlePtr _lastTransitionCheck;
  SpineAnimationBundlePtr _lastBundle;
  std::vector<SpineTransition> _transitions;
  bool _shouldHoldPose = false;
  std::weak_ptr<AnimationState> _skelState;
  std::shared_ptr<const SkeletonData> _data;
  std::string _rigName;
  EndCondition _nextEndCondition = EndCondition::Finished;
  Subscription _complete, _end;
};
