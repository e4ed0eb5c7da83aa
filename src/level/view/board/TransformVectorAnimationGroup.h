#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "presentation/animation/TransformVectorAnimation.h"

/// Transforms of one view that animations can move, by key.
class TransformInformation {
 public:
  /// Throws if the key is already registered.
  void AddTransform(const std::string& key, Transform* transform, bool isDefault);
  /// Returns the default transform for an unknown key, or null if there is none.
  Transform* GetTransformForKey(const std::string& key) const;

  std::string DefaultTransformKey;
  OrderedMap<std::string, Handle<Transform>> AvailableTransformKeys;
};

/// Animations of one view that belong together. Those of the same transform run in sequence, those of
/// different transforms in parallel.
class TransformVectorAnimationGroup {
 public:
  using Action = std::function<void()>;
  using AnimationPtr = std::shared_ptr<TransformVectorAnimation>;

  /// If earlyCutOff isn't negative, the completion runs that many seconds after the animation's start, or at
  /// its end if that is earlier.
  void AddAnimation(AnimationPtr animation, float earlyCutOff = -1);
  void AddAnimations(const std::vector<AnimationPtr>& animations, float earlyCutOff = -1);
  void DoAnimations();
  void DoAnimationsForTransform(const std::string& key);
  void CompleteAnimationOnKey(const std::string& key) { _activeAnimationByTransform.Remove(key); }
  bool DidFinish() const;
  /// Stops moving the transforms, which are about to be reused. The callbacks still run on schedule.
  void Detach();

  /// Called once, when the group starts.
  Action BeforeGroupBegin;
  Action OnGroupCompletion;
  /// Applies to animations that are added from now on without their own completion.
  Action DefaultSingleCompletion;
  std::shared_ptr<TransformInformation> Information = std::make_shared<TransformInformation>();
  OrderedMap<std::string, std::deque<AnimationPtr>> QueuedAnimationsByTransform;

 private:
  OrderedMap<std::string, AnimationPtr> _activeAnimationByTransform;
};

using AnimationGroupPtr = std::shared_ptr<TransformVectorAnimationGroup>;
using AnimationGroups = std::vector<AnimationGroupPtr>;

/// Plays the animation groups of one view in sequence.
class TransformVectorAnimationQueueController {
 public:
  void AddTransform(const std::string& key, Transform* transform, bool isDefault) {
    Information->AddTransform(key, transform, isDefault);
  }
  void AddAnimationGroup(AnimationGroupPtr group) { _queuedAnimationGroups.push_back(std::move(group)); }
  void AddAnimationGroups(const AnimationGroups& groups);
  /// Call it once a frame.
  void DoAnimations();
  bool IsDone() const { return !_activeAnimationGroup && _queuedAnimationGroups.empty(); }
  /// Stops moving the view, which is about to be reused. The callbacks still run on schedule.
  void Detach();

  std::shared_ptr<TransformInformation> Information = std::make_shared<TransformInformation>();

 private:
  std::deque<AnimationGroupPtr> _queuedAnimationGroups;
  AnimationGroupPtr _activeAnimationGroup;
};
