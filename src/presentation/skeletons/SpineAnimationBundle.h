#pragma once

#include <deque>

#include "presentation/skeletons/SpineAnimationId.h"

class SpineAnimationBundle;
class SpineAnimationController;
struct TrackEntry;
using SpineAnimationBundlePtr = std::shared_ptr<SpineAnimationBundle>;

/// Animation requests that the controller plays in sequence, with the rules for interrupting them and others.
class SpineAnimationBundle {
 public:
  using AnimationAction = std::function<void(const SpineAnimationIdPtr& id)>;
  enum class EndCondition { Finished, Interrupted, Invalid };

  explicit SpineAnimationBundle(std::vector<SpineAnimationIdPtr> ids);
  virtual ~SpineAnimationBundle() = default;

  virtual SpineAnimationBundlePtr Make() const;
  /// Copies the animations, flags and actions. The copy starts with the first animation.
  virtual SpineAnimationBundlePtr Copy() const;
  virtual bool CanBeInterruptedByAnimation(const SpineAnimationBundle& other) const;
  virtual bool CanAnimationBeQueued(const SpineAnimationBundle& other) const;
  /// Returns false if the skeleton already holds this pose.
  virtual bool ShouldPlayAfterLast(const SpineAnimationBundle* last) const;
  virtual void OnAnimationStart();
  virtual void OnAnimationEnd();
  virtual bool AllowRemovalWithEndCondition(EndCondition condition) const { return true; }
  virtual void OnBundleCompletion(EndCondition condition, SpineAnimationController& controller);

  void ResetQueue();
  const std::vector<SpineAnimationIdPtr>& GetAnimationList() const { return AnimationIds; }
  bool HasSameAnimations(const SpineAnimationBundle& other) const;
  bool HasAnimations() const { return !AnimationQueue.empty(); }
  void ClearAnimations() { AnimationQueue.clear(); }
  // Returns null at the end.
  SpineAnimationIdPtr UseNextAnimationId();
  SpineAnimationIdPtr GetNextAnimationId() const;

  /// Animation that the skeleton is playing for this bundle.
  std::shared_ptr<TrackEntry> ActiveEntry;
  std::vector<SpineAnimationIdPtr> AnimationIds;
  bool IsAbleToBeQueued = true;
  bool WillInterruptAnimations = true;
  bool BlocksOthersFromInterrupting = false;
  bool IsPersistant = false;
  bool IsTransition = false;
  bool DoesHoldPoseUntilInterrupt = false;
  std::deque<SpineAnimationIdPtr> AnimationQueue;
  std::function<void()> OnGroupCompletion;
  AnimationAction OnAnimationStartAction;
  AnimationAction OnAnimationEndAction;

 private:
  SpineAnimationIdPtr _lastAnimationId;
};

/// Holds its last pose until another animation interrupts it. If `OptionalEndHoldPoseAnimationId` is set,
/// only that animation can do so.
class HoldPoseAnimationBundle : public SpineAnimationBundle {
 public:
  explicit HoldPoseAnimationBundle(std::vector<SpineAnimationIdPtr> ids);

  SpineAnimationBundlePtr Make() const override;
  SpineAnimationBundlePtr Copy() const override;
  bool CanBeInterruptedByAnimation(const SpineAnimationBundle& other) const override;
  bool CanAnimationBeQueued(const SpineAnimationBundle& other) const override;
  bool AllowRemovalWithEndCondition(EndCondition condition) const override {
    return condition != EndCondition::Finished;
  }
  bool DoesRequireSpecificAnimation() const { return !OptionalEndHoldPoseAnimationId.empty(); }

  /// Name in the rig. Empty: any interrupting animation ends the pose.
  std::string OptionalEndHoldPoseAnimationId;

 private:
  bool IsEndedBy(const SpineAnimationBundle& other) const;
};
