#pragma once

#include "engine/skeleton/AnimationState.h"
#include "framework/core/OrderedMap.h"
#include "presentation/skeletons/SpineAnimationBundle.h"

/// Decides what one skeleton plays: waiting bundles first, otherwise the persistent one of the highest
/// priority again and again, with transitions in between. Owned by the skeleton's display adapter.
class SpineAnimationController : public std::enable_shared_from_this<SpineAnimationController> {
 public:
  using EndCondition = SpineAnimationBundle::EndCondition;

  SpineAnimationController(std::string rigName, std::shared_ptr<const SkeletonData> asset,
                           std::weak_ptr<AnimationState> state);

  /// Nothing plays before.
  void Initialize();
  /// Interrupts what plays, waits or is dropped, as both bundles' flags say. A dropped bundle never
  /// completes.
  void AddBundle(const SpineAnimationBundlePtr& bundle);
  void QueueBundle(const SpineAnimationBundlePtr& bundle);
  void AddAnimation(std::vector<SpineAnimationIdPtr> ids, bool allowInterrupt, bool allowQueue);
  void AddHoldPoseAnimation(std::vector<SpineAnimationIdPtr> ids, bool allowInterrupt, bool allowQueue,
                            const std::string& optionalEndAnimation = "");
  /// At once, whatever plays.
  void PlayNextBundle(const SpineAnimationBundlePtr& bundle);

  /// One bundle a priority. Not immediate: a playing persistent bundle ends its round first.
  void AddPersistantBundleAtPriority(const SpineAnimationBundlePtr& bundle, int priority, bool immediate);
  void RemovePersistantBundleAtPriority(int priority, bool immediate);
  void RemoveAllPersistantAnimations();
  SpineAnimationBundlePtr GetHighestPersistantBundle() const;
  /// -1: there is none.
  int GetPriorityOfHighestPersistantBundle() const;
  bool IsActiveBundlePersistant() const { return _activeBundle && _activeBundle->IsPersistant; }
  const SpineAnimationBundlePtr& GetActiveBundle() const { return _activeBundle; }

  void AddTransition(SpineTransition transition) { _transitions.push_back(std::move(transition)); }
  void AddTransitions(const std::vector<SpineTransition>& transitions);
  void ForceActiveAnimationToEnd();
  /// Forgets the waiting bundles and the playing one; the skeleton stays as it is.
  void CleanBundles();
  std::string GetRigNameForDebug() const { return _rigName.empty() ? "No RigName Set" : _rigName; }
  /// The found animations of all rigs; with every change of scene.
  static void CleanPersistantData() { _savedSpineAnimatons.Clear(); }

  /// Told of every transition.
  SpineAnimationBundle::AnimationAction DefaultStartAction, DefaultEndAction;
  bool IsInitialized = false;

 private:
  /// Keeps the rig alive, since the animations are its own.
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
