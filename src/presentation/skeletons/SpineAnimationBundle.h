#pragma once

#include <deque>

#include "presentation/skeletons/SpineAnimationId.h"

class SpineAnimationBundle;
class SpineAnimationController;
struct TrackEntry;
using SpineAnimationBundlePtr = std::shared_ptr<SpineAnimationBundle>;

/// Requests that play one after the other, and how they stand towards other bundles. Made by the display
/// adapter, played by the animation controller.
class SpineAnimationBundle {
 public:
  using AnimationAction = std::function<void(const SpineAnimationIdPtr& id)>;
  enum class EndCondition { Finished, Interrupted, Invalid };

  explicit SpineAnimationBundle(std::vector<SpineAnimationIdPtr> ids);
  virtual ~SpineAnimationBundle() = default;

  virtual SpineAnimationBundlePtr Make() const;
  /// Fresh, with the same flags and actions.
  virtual SpineAnimationBundlePtr Copy() const;
  virtual bool CanBeInterruptedByAnimation(const SpineAnimationBundle& other) const;
  virtual bool CanAnimationBeQueued(const SpineAnimationBundle& other) const;
  /// A pose that is held already needs no second playing.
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
  // Null when none is left.
  SpineAnimationIdPtr UseNextAnimationId();
  SpineAnimationIdPtr GetNextAnimationId() const;

  /// What the skeleton plays for this bundle at the moment.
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

/// Keeps its last pose until something interrupts it, or only until one given animation is asked for.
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

  /// As the rig calls it; empty: any animation ends the pose.
  std::string OptionalEndHoldPoseAnimationId;

 private:
  bool IsEndedBy(const SpineAnimationBundle& other) const;
};
