#pragma once

#include <set>

#include "presentation/animation/IDisplayAdapter.h"
#include "presentation/skeletons/SpineAnimationController.h"
#include "presentation/skeletons/SpineInformationTranslator.h"

class SkeletonRenderer;
class SkeletonPlayer;
class UiSkeleton;
class Component;

/// Controls a skeleton in the world or on a canvas. Translates the game's animations into those of the rig;
/// the view defines the rules. Owned by its view.
class SpineDisplayAdapter : public IDisplayAdapter {
 public:
  using Action = std::function<void()>;
  using AnimationAction = SpineAnimationBundle::AnimationAction;

  /// Reads the renderer or the UI skeleton from the view's template. Only one of the two is set.
  void Describe(Fields& fields);

  /// The skeleton is recreated for a different rig, and reused otherwise.
  void Initialize(const std::shared_ptr<SkeletonData>& asset, const std::string& uniqueId,
                  const std::string& skinId, bool overwrite);
  /// Uses the rig that the renderer or the UI skeleton already has.
  void InitializeWithoutAsset(const std::string& uniqueId);
  /// Starts the queued and persistent animations, which wait until the first call.
  void OnStart();
  /// Ends all animations and resets the adapter for reuse.
  void Clean(bool shouldCleanTransform);

  void SetAlpha(float alpha);
  void SetValid(bool isValid);
  void SetActive(bool isActive) override;
  void SetLayerName(const std::string& name) override;
  void SetLayerOrder(int order) override;
  Transform* GetTransform() const override;
  bool IsAssetReady() const { return Asset != nullptr; }
  void ApplyDefaultScale(float modifier);

  /// Returns false if the state is already active or isn't supported.
  bool AddState(int state, bool immediate);
  bool RemoveState(int state, bool addPersistantIdle);
  void AddPersistantAnimation(int animation, bool immediate);
  void RemovePersistantAnimation(int animation, bool immediate);
  void RemoveAllPersistantAnimations();

  // The completion runs immediately if the animation can't be played, and never if the view's rules drop the
  // request.
  void QueueAnimation(int animation, Action completion = {});
  void QueueAnimations(const std::vector<int>& animations, Action completion = {});
  void QueueAnimationWithOverrides(int animation, SpineAnimationOverrides overrides, Action completion = {});
  void AddAnimationBundle(const SpineAnimationBundlePtr& bundle, const Action& completion);
  /// Holds the last pose of the first animation until the second one is requested. Other requests are dropped
  /// meanwhile.
  void DoFirstWithPauseUntilSecondSpineAnimation(int first, int untilSecond);
  /// Uses the rig's own names. Doesn't start playing.
  SpineAnimationBundlePtr MakeBundlesWithDirectAnimations(const std::vector<std::string>& spineNames,
                                                          Action completion) const;
  /// Returns null if the animation has no name in the rig.
  SpineAnimationIdPtr MakeSpineAnimationIdWithOverride(int animation,
                                                       SpineAnimationOverrides overrides) const;
  std::string AnimationToString(int animation) const;
  std::string AnimationToEnumName(int animation) const;

  /// Returns the renderer or the UI skeleton, or null.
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

  // Rules set by the view.
  AnimationAction OnAnimationStart, OnAnimationEnd;
  /// Returns a negative number for animations that can't be persistent.
  std::function<int(int animation)> GetPriority;
  std::function<bool(int animation)> DoesInterrupt, DoesBlock, DoesQueue;
  /// Returns the rig's name of an animation. Used if there is no translator.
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
