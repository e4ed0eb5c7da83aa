#pragma once

#include <set>

#include "presentation/animation/IDisplayAdapter.h"
#include "presentation/skeletons/SpineAnimationController.h"
#include "presentation/skeletons/SpineInformationTranslator.h"

class SkeletonRenderer;
class SkeletonPlayer;
class UiSkeleton;
class Component;

/// The one way by which views drive a skeleton, in the world or on a canvas: it turns the game's animations
/// into the rig's, with flags by the view's own rules. Owned by its view.
class SpineDisplayAdapter : public IDisplayAdapter {
 public:
  using Action = std::function<void()>;
  using AnimationAction = SpineAnimationBundle::AnimationAction;

  /// What the view's template sets: one of the two.
  void Describe(Fields& fields);

  /// With another rig than before the skeleton is made anew, otherwise used again.
  void Initialize(const std::shared_ptr<SkeletonData>& asset, const std::string& uniqueId,
                  const std::string& skinId, bool overwrite);
  /// With the rig that the renderer has.
  void InitializeWithoutAsset(const std::string& uniqueId);
  /// The view's first frame is there; nothing plays before.
  void OnStart();
  /// For another use. What plays ends and completes.
  void Clean(bool shouldCleanTransform);

  void SetAlpha(float alpha);
  void SetValid(bool isValid);
  void SetActive(bool isActive) override;
  void SetLayerName(const std::string& name) override;
  void SetLayerOrder(int order) override;
  Transform* GetTransform() const override;
  bool IsAssetReady() const { return Asset != nullptr; }
  void ApplyDefaultScale(float modifier);

  /// False when the rig lacks the state or has it already.
  bool AddState(int state, bool immediate);
  bool RemoveState(int state, bool addPersistantIdle);
  void AddPersistantAnimation(int animation, bool immediate);
  void RemovePersistantAnimation(int animation, bool immediate);
  void RemoveAllPersistantAnimations();

  // A request that can't play completes at once. One that the rules drop never completes.
  void QueueAnimation(int animation, Action completion = {});
  void QueueAnimations(const std::vector<int>& animations, Action completion = {});
  void QueueAnimationWithOverrides(int animation, SpineAnimationOverrides overrides, Action completion = {});
  void AddAnimationBundle(const SpineAnimationBundlePtr& bundle, const Action& completion);
  /// Holds the first one's last pose until the second is asked for. Everything else is dropped meanwhile.
  void DoFirstWithPauseUntilSecondSpineAnimation(int first, int untilSecond);
  /// By the rig's own names. Not played yet.
  SpineAnimationBundlePtr MakeBundlesWithDirectAnimations(const std::vector<std::string>& spineNames,
                                                          Action completion) const;
  /// Null when the rig lacks the animation.
  SpineAnimationIdPtr MakeSpineAnimationIdWithOverride(int animation,
                                                       SpineAnimationOverrides overrides) const;
  std::string AnimationToString(int animation) const;
  std::string AnimationToEnumName(int animation) const;

  /// The renderer in use, or null.
  Component* SpineAsset() const;
  SkeletonPlayer* Player() const;
  ::Skeleton* Skel() const;
  std::shared_ptr<SkeletonData> DataAsset() const;

  Handle<SkeletonRenderer> Renderer;
  Handle<UiSkeleton> Graphic;
  bool IsInitialized = false;
  std::shared_ptr<SpineAnimationController> Animation;
  std::shared_ptr<SpineInformationTranslator> Translator;
  std::set<int> ActiveStates;
  int IdleAnimation = 0;
  AnimationEnum AnimationType, StateType;

  // The view's rules.
  AnimationAction OnAnimationStart, OnAnimationEnd;
  /// Below 0: never persistent.
  std::function<int(int animation)> GetPriority;
  std::function<bool(int animation)> DoesInterrupt, DoesBlock, DoesQueue;
  /// The rig's names where there is no translator.
  std::function<std::string(int animation)> OverrideAnimationString;
  std::shared_ptr<SkeletonData> Asset;

 private:
  void StartController(const std::string& uniqueId);
  void ApplyRules(SpineAnimationBundle& bundle, int animation) const;
  SpineAnimationBundlePtr MakeBundleWithAnimations(const std::vector<int>& animations,
                                                   Action completion) const;
  SpineAnimationBundlePtr MakeBundleWithAnimationsIdList(int first, int last,
                                                         std::vector<SpineAnimationIdPtr> ids,
                                                         Action completion) const;
  std::vector<std::string> ActiveStateNames() const;

  bool _hasStarted = false;
};
