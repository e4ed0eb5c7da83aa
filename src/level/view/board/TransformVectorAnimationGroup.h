#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "presentation/animation/TransformVectorAnimation.h"

/// The transforms of one view that animations may move, by key.
class TransformInformation {
 public:
  /// A key that is registered already is an error.
  void AddTransform(const std::string& key, Transform* transform, bool isDefault);
  /// The default one for an unknown key; null when there is none.
  Transform* GetTransformForKey(const std::string& key) const;

  std::string DefaultTransformKey;
  OrderedMap<std::string, Handle<Transform>> AvailableTransformKeys;
};

/// Animations of one view that belong together: one after the other on each transform, side by side across
/// transforms.
class TransformVectorAnimationGroup {
 public:
  using Action = std::function<void()>;
  using AnimationPtr = std::shared_ptr<TransformVectorAnimation>;

  /// An early cut-off of 0 or more runs the completion that many seconds after the animation's start.
  void AddAnimation(AnimationPtr animation, float earlyCutOff = -1);
  void AddAnimations(const std::vector<AnimationPtr>& animations, float earlyCutOff = -1);
  void DoAnimations();
  void DoAnimationsForTransform(const std::string& key);
  void CompleteAnimationOnKey(const std::string& key) { _activeAnimationByTransform.Remove(key); }
  bool DidFinish() const;
  /// The transforms now belong to another; times and actions run on.
  void Detach();

  /// Once, when the group's turn comes.
  Action BeforeGroupBegin;
  Action OnGroupCompletion;
  /// For every animation added from now on that has no completion of its own.
  Action DefaultSingleCompletion;
  std::shared_ptr<TransformInformation> Information = std::make_shared<TransformInformation>();
  OrderedMap<std::string, std::deque<AnimationPtr>> QueuedAnimationsByTransform;

 private:
  OrderedMap<std::string, AnimationPtr> _activeAnimationByTransform;
};

using AnimationGroupPtr = std::shared_ptr<TransformVectorAnimationGroup>;
using AnimationGroups = std::vector<AnimationGroupPtr>;

/// Plays the groups of one view one after the other.
class TransformVectorAnimationQueueController {
 public:
  void AddTransform(const std::string& key, Transform* transform, bool isDefault) {
    Information->AddTransform(key, transform, isDefault);
  }
  void AddAnimationGroup(AnimationGroupPtr group) { _queuedAnimationGroups.push_back(std::move(group)); }
  void AddAnimationGroups(const AnimationGroups& groups);
  /// Once a frame.
  void DoAnimations();
  bool IsDone() const { return !_activeAnimationGroup && _queuedAnimationGroups.empty(); }
  /// The view now shows something else: nothing is moved any more, but all actions still run in their time.
  void Detach();

  std::shared_ptr<TransformInformation> Information = std::make_shared<TransformInformation>();

 private:
  std::deque<AnimationGroupPtr> _queuedAnimationGroups;
  AnimationGroupPtr _activeAnimationGroup;
};
