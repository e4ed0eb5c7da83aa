/*
 * Keeps a list of animations with a queue that is consumed while they play, and answers whether
 * another bundle may interrupt this one or wait behind it. `AnimationIds` stays complete, while
 * `UseNextAnimationId` takes ids from `AnimationQueue` and remembers the last one for the start
 * and end actions. Copies start again with a full queue. The hold-pose variant narrows the rules
 * to one ending animation if a name is set.
 */
#include "presentation/skeletons/SpineAnimationBundle.h"

#include <algorithm>

bool SpineAnimationId::IsEqual(const SpineAnimationId* other) const {
  // The order of the states doesn't matter: {1, 2} equals {2, 1}.
  return other && SpineId == other->SpineId && EnumId == other->EnumId &&
         States.size() == other->States.size() && std::ranges::all_of(States, [&](int state) {
           return std::ranges::find(other->States, state) != other->States.end();
         });
}

SpineAnimationBundle::SpineAnimationBundle(std::vector<SpineAnimationIdPtr> ids)
    : AnimationIds(std::move(ids)) {
  ResetQueue();
}

SpineAnimationBundlePtr SpineAnimationBundle::Make() const {
  return std::make_shared<SpineAnimationBundle>(AnimationIds);
}

SpineAnimationBundlePtr SpineAnimationBundle::Copy() const {
  // `Make` is virtual, so the copy has the type of this object. `ActiveEntry` and the last used id
  // are not carried over, because they belong to the current playback.
  SpineAnimationBundlePtr copy = Make();
  copy->IsAbleToBeQueued = IsAbleToBeQueued;
  copy->WillInterruptAnimations = WillInterruptAnimations;
  copy->BlocksOthersFromInterrupting = BlocksOthersFromInterrupting;
  copy->IsPersistant = IsPersistant;
  copy->IsTransition = IsTransition;
  copy->DoesHoldPoseUntilInterrupt = DoesHoldPoseUntilInterrupt;
  copy->OnGroupCompletion = OnGroupCompletion;
  copy->OnAnimationStartAction = OnAnimationStartAction;
  copy->OnAnimationEndAction = OnAnimationEndAction;
  return copy;
}

bool SpineAnimationBundle::CanBeInterruptedByAnimation(const SpineAnimationBundle& other) const {
  // A persistent bundle gives way even to bundles that don't interrupt others, but blocking takes
  // precedence over both conditions.
  return !BlocksOthersFromInterrupting && (IsPersistant || other.WillInterruptAnimations);
}

bool SpineAnimationBundle::CanAnimationBeQueued(const SpineAnimationBundle& other) const {
  return other.IsAbleToBeQueued;
}

bool SpineAnimationBundle::ShouldPlayAfterLast(const SpineAnimationBundle* last) const {
  if (!last || !DoesHoldPoseUntilInterrupt || !last->DoesHoldPoseUntilInterrupt) return true;
  const auto first = [](const SpineAnimationBundle& bundle) {
    return bundle.AnimationIds.empty() ? nullptr : bundle.AnimationIds.front();
  };
  // Ids are compared by pointer, so equal ids in separate objects count as different poses and are
  // played.
  return first(*last) != first(*this);
}

void SpineAnimationBundle::OnAnimationStart() {
  if (OnAnimationStartAction) OnAnimationStartAction(_lastAnimationId);
}

void SpineAnimationBundle::OnAnimationEnd() {
  if (OnAnimationEndAction) OnAnimationEndAction(_lastAnimationId);
}

void SpineAnimationBundle::OnBundleCompletion(EndCondition, SpineAnimationController&) {
  if (OnGroupCompletion) OnGroupCompletion();
}

void SpineAnimationBundle::ResetQueue() {
  AnimationQueue.assign(AnimationIds.begin(), AnimationIds.end());
}

bool SpineAnimationBundle::HasSameAnimations(const SpineAnimationBundle& other) const {
  // The order is ignored, and ids are matched by pointer, not with `IsEqual`. Copies share the id
  // objects, so a copy matches its source.
  return AnimationIds.size() == other.AnimationIds.size() &&
         std::ranges::all_of(AnimationIds, [&](const SpineAnimationIdPtr& id) {
           return std::ranges::find(other.AnimationIds, id) != other.AnimationIds.end();
         });
}

SpineAnimationIdPtr SpineAnimationBundle::UseNextAnimationId() {
  _lastAnimationId = GetNextAnimationId();
  // At the end, the last id becomes null and the queue is left alone, so further calls are
  // harmless.
  if (_lastAnimationId) AnimationQueue.pop_front();
  return _lastAnimationId;
}

SpineAnimationIdPtr SpineAnimationBundle::GetNextAnimationId() const {
  return AnimationQueue.empty() ? nullptr : AnimationQueue.front();
}

HoldPoseAnimationBundle::HoldPoseAnimationBundle(std::vector<SpineAnimationIdPtr> ids)
    : SpineAnimationBundle(std::move(ids)) {
  IsAbleToBeQueued = false;
  DoesHoldPoseUntilInterrupt = true;
}

SpineAnimationBundlePtr HoldPoseAnimationBundle::Make() const {
  return std::make_shared<HoldPoseAnimationBundle>(AnimationIds);
}

SpineAnimationBundlePtr HoldPoseAnimationBundle::Copy() const {
  SpineAnimationBundlePtr copy = SpineAnimationBundle::Copy();
  // The cast relies on the base `Copy` calling the overridden `Make`, which creates this type.
  static_cast<HoldPoseAnimationBundle&>(*copy).OptionalEndHoldPoseAnimationId =
      OptionalEndHoldPoseAnimationId;
  return copy;
}

bool HoldPoseAnimationBundle::IsEndedBy(const SpineAnimationBundle& other) const {
  if (!DoesRequireSpecificAnimation()) return true;
  // Looks at the front of the other bundle's queue, so the answer is meaningful only before that
  // bundle starts to play.
  const SpineAnimationIdPtr next = other.GetNextAnimationId();
  return next && next->SpineId == OptionalEndHoldPoseAnimationId;
}

bool HoldPoseAnimationBundle::CanBeInterruptedByAnimation(const SpineAnimationBundle& other) const {
  return IsEndedBy(other) && SpineAnimationBundle::CanBeInterruptedByAnimation(other);
}

bool HoldPoseAnimationBundle::CanAnimationBeQueued(const SpineAnimationBundle& other) const {
  return IsEndedBy(other) && other.IsAbleToBeQueued;
}
