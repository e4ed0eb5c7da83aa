/*
 * Plays bundles of animations on track 0 of a skeleton, one bundle at a time. `AddBundle`
 * interrupts the active bundle, queues the new one or drops it, and `CheckQueue` picks what comes
 * next once nothing is active: queued bundles first, then the persistent one with the highest
 * priority, with a fitting transition before either. The end of a track leads to
 * `DidEndActiveAnimation`, which continues the bundle or completes it and returns to `CheckQueue`.
 * Nothing plays before `Initialize`. Actions of bundles can call back into this class, so
 * `_activeBundle` is checked again after they run.
 */
#include "presentation/skeletons/SpineAnimationController.h"

#include "framework/core/Log.h"

namespace {

const Logger logger("SpineAnimationController");

bool HasAllStates(const std::vector<int>& needed, const std::vector<int>& active) {
  // An empty `needed` list is met by any states.
  return std::ranges::all_of(needed,
                             [&](int state) { return std::ranges::find(active, state) != active.end(); });
}

}  // namespace

SpineAnimationController::SpineAnimationController(std::string rigName,
                                                   std::shared_ptr<const SkeletonData> asset,
                                                   std::weak_ptr<AnimationState> state)
    : _skelState(std::move(state)), _data(std::move(asset)), _rigName(std::move(rigName)) {}

void SpineAnimationController::Initialize() {
  IsInitialized = true;
  if (const auto state = _skelState.lock()) {
    // Both events use one handler. If a track reports completion and later its end, the second
    // report no longer matches `ActiveEntry` and is ignored.
    const auto ended = [this](const TrackEntryPtr& entry) { DidEndActiveAnimation(entry, true); };
    _complete = state->Complete.Listen(ended);
    _end = state->End.Listen(ended);
  }
  // Starts what was added earlier, since `CheckQueue` does nothing until `IsInitialized` is set.
  CheckQueue();
}

void SpineAnimationController::AddBundle(const SpineAnimationBundlePtr& bundle) {
  if (!_activeBundle) {
    QueueBundle(bundle);
  } else if (_activeBundle->CanBeInterruptedByAnimation(*bundle)) {
    // The order matters. The rest of the active bundle is cleared so that its end doesn't start
    // its next animation, and the new bundle must be at the front before that end makes
    // `CheckQueue` choose. If neither branch accepts the bundle, it is dropped and its completion
    // action isn't called.
    _activeBundle->ClearAnimations();
    _bundles.push_front(bundle);
    ForceActiveAnimationToEnd();
  } else if (_activeBundle->CanAnimationBeQueued(*bundle)) {
    QueueBundle(bundle);
  }
}

void SpineAnimationController::QueueBundle(const SpineAnimationBundlePtr& bundle) {
  _bundles.push_back(bundle);
  CheckQueue();
}

void SpineAnimationController::AddAnimation(std::vector<SpineAnimationIdPtr> ids, bool allowInterrupt,
                                            bool allowQueue) {
  auto bundle = std::make_shared<SpineAnimationBundle>(std::move(ids));
  bundle->WillInterruptAnimations = allowInterrupt;
  bundle->IsAbleToBeQueued = allowQueue;
  AddBundle(bundle);
}

void SpineAnimationController::AddHoldPoseAnimation(std::vector<SpineAnimationIdPtr> ids, bool allowInterrupt,
                                                    bool allowQueue,
                                                    const std::string& optionalEndAnimation) {
  auto bundle = std::make_shared<HoldPoseAnimationBundle>(std::move(ids));
  bundle->WillInterruptAnimations = allowInterrupt;
  // Replaces the constructor's default, under which hold-pose bundles can't be queued.
  bundle->IsAbleToBeQueued = allowQueue;
  bundle->OptionalEndHoldPoseAnimationId = optionalEndAnimation;
  AddBundle(bundle);
}

void SpineAnimationController::PlayNextBundle(const SpineAnimationBundlePtr& bundle) {
  _activeBundle = bundle;
  _shouldHoldPose = false;
  ContinueActiveBundle();
}

void SpineAnimationController::AddPersistantBundleAtPriority(const SpineAnimationBundlePtr& bundle,
                                                             int priority, bool immediate) {
  if (priority < 0) return;
  if (_persistantBundlesByPriority.size() <= static_cast<size_t>(priority)) {
    // Priorities are indexes: adding priority 2 to an empty list makes three slots, of which 0 and
    // 1 stay null.
    _persistantBundlesByPriority.resize(priority + 1);
  }
  bundle->IsPersistant = true;
  SpineAnimationBundlePtr& slot = _persistantBundlesByPriority[priority];
  // If the slot already starts with the same id object, the old bundle stays, so repeated requests
  // don't restart the animation.
  if (slot && slot->GetNextAnimationId() == bundle->GetNextAnimationId()) return;
  slot = bundle;
  // A higher priority is still in effect. The new bundle waits in its slot until that one is
  // removed.
  if (GetPriorityOfHighestPersistantBundle() > priority) return;
  // Only a persistent animation is cut short. A requested one plays to its end, and then
  // `CheckQueue` finds the new slot.
  if (immediate && IsActiveBundlePersistant()) {
    _activeBundle->ClearAnimations();
    ForceActiveAnimationToEnd();
  } else {
    CheckQueue();
  }
}

void SpineAnimationController::RemovePersistantBundleAtPriority(int priority, bool immediate) {
  if (priority < 0 || static_cast<size_t>(priority) >= _persistantBundlesByPriority.size()) return;
  if (!std::exchange(_persistantBundlesByPriority[priority], nullptr)) return;
  // The slot is already empty here, so this finds the remaining bundles. If a higher one exists,
  // the removed bundle wasn't the one in effect.
  if (GetPriorityOfHighestPersistantBundle() > priority) return;
  // Lets `CheckQueue` clear a pose that was left on the skeleton by a bundle that has already
  // ended.
  if (immediate) _shouldHoldPose = false;
  if (immediate && IsActiveBundlePersistant()) {
    EndActivePersistantBundle();
  } else {
    CheckQueue();
  }
}

void SpineAnimationController::RemoveAllPersistantAnimations() {
  _persistantBundlesByPriority.clear();
  if (IsActiveBundlePersistant()) {
    EndActivePersistantBundle();
  } else {
    CheckQueue();
  }
}

void SpineAnimationController::EndActivePersistantBundle() {
  // Without this, the end of the bundle would set `_shouldHoldPose`, and the skeleton would stay
  // in the pose that is being removed.
  _activeBundle->DoesHoldPoseUntilInterrupt = false;
  _activeBundle->ClearAnimations();
  ForceActiveAnimationToEnd();
}

SpineAnimationBundlePtr SpineAnimationController::GetHighestPersistantBundle() const {
  const int priority = GetPriorityOfHighestPersistantBundle();
  return priority < 0 ? nullptr : _persistantBundlesByPriority[priority];
}

int SpineAnimationController::GetPriorityOfHighestPersistantBundle() const {
  // The highest filled index wins; with no filled slot the result is -1.
  int priority = static_cast<int>(_persistantBundlesByPriority.size()) - 1;
  while (priority >= 0 && !_persistantBundlesByPriority[priority]) --priority;
  return priority;
}

void SpineAnimationController::AddTransitions(const std::vector<SpineTransition>& transitions) {
  _transitions.insert(_transitions.end(), transitions.begin(), transitions.end());
}

void SpineAnimationController::ForceActiveAnimationToEnd() {
  // Must be set before the end is handled: a hold-pose bundle refuses removal if the condition is
  // `Finished`.
  _nextEndCondition = EndCondition::Interrupted;
  const auto state = _skelState.lock();
  const TrackEntryPtr entry = _activeBundle ? _activeBundle->ActiveEntry : nullptr;
  // A bundle that holds its pose has no entry any more, as its track already finished. No event
  // will come for it, so its end is handled directly.
  if (!entry || !state) {
    DidEndActiveAnimation(nullptr, true);
    return;
  }
  // Listeners run by `ClearTracks` may release the last outside reference to this controller, and
  // members are used after the call.
  const auto self = weak_from_this().lock();
  state->ClearTracks();
  // If the runtime is currently calling listeners, it reports this end later, so the end is handled here.
  if (_activeBundle && _activeBundle->ActiveEntry == entry) DidEndActiveAnimation(entry, true);
}

void SpineAnimationController::CleanBundles() {
  // Kept until the end of this function, because destroying the actions of the bundles may access this
  // controller.
  const auto dropped = std::exchange(_bundles, {});
  const auto active = std::exchange(_activeBundle, nullptr);
  // Forgets the held pose, so that a persistent bundle with the same pose is played again instead
  // of being skipped by `ShouldPlayAfterLast`.
  _lastBundle = nullptr;
}

void SpineAnimationController::CheckQueue() {
  if (!IsInitialized) return;
  SpineAnimationBundlePtr persistant = GetHighestPersistantBundle();
  // The skeleton already shows this pose, so the bundle counts as absent. If the pose is to be
  // held and nothing is queued, the function then returns and leaves it in place.
  if (persistant && !persistant->ShouldPlayAfterLast(_lastBundle.get())) persistant = nullptr;
  if (_activeBundle) return;
  if (!persistant && _bundles.empty() && _shouldHoldPose) return;

  const SpineAnimationBundlePtr next = _bundles.empty() ? persistant : _bundles.front();
  // While a transition plays, `next` stays in its queue or slot and is remembered. When the
  // transition ends and the same animation is still next, the search is skipped and the animation
  // starts. Otherwise a second transition could be put in front of it.
  if (!CheckIfShouldSkipTransition(_lastTransitionCheck.get(), next.get()) &&
      AttemptTransitionWithNextBundle(next.get())) {
    _lastTransitionCheck = next;
    return;
  }
  _lastTransitionCheck = nullptr;
  if (!next) {
    // Nothing is left to play and no pose is to be held, so the tracks are emptied without mixing
    // time.
    if (const auto state = _skelState.lock()) state->SetEmptyAnimations(0);
    return;
  }
  if (_bundles.empty()) {
    // Playing uses up the queue of a bundle, so the slot keeps the original and a copy is played.
    // Tracks don't loop: a persistent animation repeats because each end leads back here and makes
    // a new copy.
    PlayNextBundle(next->Copy());
  } else {
    _bundles.pop_front();
    PlayNextBundle(next);
  }
}

bool SpineAnimationController::CheckIfShouldSkipTransition(const SpineAnimationBundle* last,
                                                           const SpineAnimationBundle* next) {
  if (!last || !next) return false;
  const SpineAnimationIdPtr lastId = last->GetNextAnimationId(), nextId = next->GetNextAnimationId();
  return lastId && nextId && lastId->IsEqual(nextId.get());
}

bool SpineAnimationController::AttemptTransitionWithNextBundle(const SpineAnimationBundle* next) {
  if (_transitions.empty() || !_lastAnimationId) return false;
  const SpineAnimationIdPtr nextId = next ? next->GetNextAnimationId() : nullptr;
  const std::string& lastName = _lastAnimationId->EnumId;
  const std::string nextName = nextId ? nextId->EnumId : "";
  const std::vector<int> nextStates = nextId ? nextId->States : std::vector<int>();
  // A name with '>' is itself a transition and gets none before it.
  if (nextName.find('>') != std::string::npos) return false;
  // Variants such as "Idle" and "IdleLong" follow each other directly. The check for an empty name
  // is needed because each string starts with the empty one.
  if (!nextName.empty() && (lastName.starts_with(nextName) || nextName.starts_with(lastName))) return false;

  SpineAnimationIdPtr chosen;
  for (const SpineTransition& transition : _transitions) {
    const auto& [intro, outro, animation] = transition;
    // Names are matched by prefix. If nothing comes next, `nextName` is empty, so only transitions
    // with an empty outro name fit.
    if (!lastName.starts_with(intro.AnimationName) || !nextName.starts_with(outro.AnimationName) ||
        animation == _lastAnimationId || !HasAllStates(intro.States, _lastAnimationId->States) ||
        (nextId && !HasAllStates(outro.States, nextStates))) {
      continue;
    }
    // Keeps searching for an exact match. With last states {1, 2}, a transition that needs only
    // {1} is kept as a candidate, but one that needs both ends the search if its outro states are
    // exact too. Without an exact match, the last candidate is used.
    chosen = animation;
    const bool isExact = intro.States.size() == _lastAnimationId->States.size() &&
                         (!nextId || outro.States.size() == nextStates.size());
    if (isExact) break;
  }
  if (!chosen) return false;
  auto bundle = std::make_shared<SpineAnimationBundle>(std::vector{chosen});
  bundle->IsTransition = true;
  bundle->OnAnimationStartAction = DefaultStartAction;
  bundle->OnAnimationEndAction = DefaultEndAction;
  PlayNextBundle(bundle);
  return true;
}

void SpineAnimationController::ContinueActiveBundle() {
  // The local pointer keeps the bundle alive while its start action runs, even if that action
  // replaces it.
  const SpineAnimationBundlePtr bundle = _activeBundle;
  const bool didStart = SetAnimation(bundle->UseNextAnimationId());
  bundle->OnAnimationStart();
  // The listener may have replaced the bundle.
  if (didStart || _activeBundle != bundle) return;
  // An animation that can't start counts as ended at once, so the bundle moves on instead of
  // waiting for an event. `Invalid` also lets a hold-pose bundle be removed, as there is no pose
  // to hold.
  _nextEndCondition = EndCondition::Invalid;
  DidEndActiveAnimation(nullptr, false);
}

bool SpineAnimationController::SetAnimation(const SpineAnimationIdPtr& id) {
  const std::string name = id ? id->SpineId : "";
  const SkeletonAnimation* animation = FindAnimation(name);
  const auto state = _skelState.lock();
  if (!animation || !state) {
    logger.Trace("Failed to find '{0}' spine animation on rig '{1}'", name, _rigName);
    // No transition can start from an animation that never played.
    _lastAnimationId = nullptr;
    return false;
  }
  _lastAnimationId = id;
  _activeBundle->ActiveEntry = state->SetAnimation(0, animation, false);
  return true;
}

const SkeletonAnimation* SpineAnimationController::FindAnimation(const std::string& name) {
  if (!_data) return nullptr;
  SavedAnimationSet& saved = _savedSpineAnimatons[_rigName];
  // Found animations point into the skeleton data, so the saved ones are discarded if the rig name
  // now stands for another asset.
  if (saved.Asset != _data) saved = {_data, {}};
  if (const auto* known = saved.Animations.Find(name)) return *known;
  const SkeletonAnimation* found = _data->FindAnimation(name);
  // Null is saved as well, so a missing name is searched for only once per asset.
  saved.Animations.Set(name, found);
  return found;
}

// Handles the end of one animation. A null `entry` means that no track event is involved, and
// `success` is false only if the animation couldn't start.
void SpineAnimationController::DidEndActiveAnimation(const TrackEntryPtr& entry, bool success) {
  // Notifications of replaced entries may arrive late.
  if (!_activeBundle || (entry && entry != _activeBundle->ActiveEntry)) return;
  // Keeps the controller alive: an action of the bundle may destroy the view.
  const auto self = weak_from_this().lock();
  const SpineAnimationBundlePtr bundle = _activeBundle;
  bundle->OnAnimationEnd();
  if (_activeBundle != bundle) return;
  if (bundle->HasAnimations()) {
    ContinueActiveBundle();
    return;
  }
  // Later events of this track are now ignored. For a held pose, the null also tells
  // `ForceActiveAnimationToEnd` that no track is left to clear.
  bundle->ActiveEntry = nullptr;
  // Without the removal, `CheckQueue` would choose the failing bundle again at once, without end.
  if (bundle->IsPersistant && !success) RemoveUnsuccessPersistantBundle(*bundle);
  // A finished hold-pose bundle stays active, which keeps `CheckQueue` from starting anything
  // until it is interrupted.
  if (!bundle->AllowRemovalWithEndCondition(_nextEndCondition)) return;
  // Cleared before the completion action, so that a bundle added by that action can start
  // immediately.
  _activeBundle = nullptr;
  // Returns to `Finished`, the condition for the next bundle unless it is interrupted or fails.
  const EndCondition condition = std::exchange(_nextEndCondition, EndCondition::Finished);
  bundle->OnBundleCompletion(condition, *this);
  _shouldHoldPose = bundle->DoesHoldPoseUntilInterrupt;
  _lastBundle = bundle->Copy();
  // The copy serves only to compare poses, so it doesn't need to keep alive what the completion
  // action captured.
  _lastBundle->OnGroupCompletion = nullptr;
  CheckQueue();
}

void SpineAnimationController::RemoveUnsuccessPersistantBundle(const SpineAnimationBundle& bundle) {
  for (SpineAnimationBundlePtr& slot : _persistantBundlesByPriority) {
    // The bundle that failed is a copy of the one in the slot, so they are matched by their
    // animations and not by address.
    if (slot && slot->HasSameAnimations(bundle)) slot = nullptr;
  }
}
