/*
 * Runs queued animations on the transforms of a view. The controller works through its groups one
 * at a time; within a group each transform key has its own queue, so different transforms move
 * side by side and animations on the same one follow each other. DoAnimations has to be called
 * repeatedly, as each call advances the active animations by one update. Controller and groups
 * share one TransformInformation, which turns keys into transforms when an animation starts.
 */
#include "level/view/board/TransformVectorAnimationGroup.h"

#include <stdexcept>

void TransformInformation::AddTransform(const std::string& key, Transform* transform, bool isDefault) {
  // A duplicate key throws before the default key is changed.
  if (!AvailableTransformKeys.Add(key, transform)) throw std::logic_error("two transforms for " + key);
  if (isDefault) DefaultTransformKey = key;
}

Transform* TransformInformation::GetTransformForKey(const std::string& key) const {
  const auto* found = AvailableTransformKeys.Find(key);
  // An unknown key falls back to the default transform, and without one the result is null.
  if (!found) found = AvailableTransformKeys.Find(DefaultTransformKey);
  return found ? found->Get() : nullptr;
}

void TransformVectorAnimationGroup::AddAnimation(AnimationPtr animation, float earlyCutOff) {
  if (!animation->Completion) animation->Completion = DefaultSingleCompletion;
  // A negative cut-off leaves the animation's own completion timing, while 0 already asks for an
  // early completion.
  if (earlyCutOff >= 0) {
    animation->ShouldRunCompletionBeforeFinish = true;
    animation->EarlyCompletionDelay = earlyCutOff;
  }
  auto& queue = QueuedAnimationsByTransform[animation->ToBeAnimatedKey];
  queue.push_back(std::move(animation));
}

void TransformVectorAnimationGroup::AddAnimations(const std::vector<AnimationPtr>& animations,
                                                  float earlyCutOff) {
  for (const AnimationPtr& animation : animations) AddAnimation(animation, earlyCutOff);
}

void TransformVectorAnimationGroup::DoAnimations() {
  for (const std::string& key : QueuedAnimationsByTransform.Keys()) DoAnimationsForTransform(key);
}

void TransformVectorAnimationGroup::DoAnimationsForTransform(const std::string& key) {
  AnimationPtr active = _activeAnimationByTransform.Get(key);
  if (!active) {
    auto* queue = QueuedAnimationsByTransform.Find(key);
    if (!queue || queue->empty()) return;
    active = std::move(queue->front());
    queue->pop_front();
    active->StartOnTransform(Information->GetTransformForKey(key));
    _activeAnimationByTransform.Set(key, active);
  }
  // An animation started just above gets its first update in the same call.
  active->DoUpdate();
  if (active->DidFinish) CompleteAnimationOnKey(key);
}

bool TransformVectorAnimationGroup::DidFinish() const {
  for (const auto& [key, queue] : QueuedAnimationsByTransform) {
    if (!queue.empty()) return false;
  }
  return _activeAnimationByTransform.empty();
}

void TransformVectorAnimationGroup::Detach() {
  // From here on keys find no transform, so an animation started later gets null instead of a
  // transform of the former view.
  Information = std::make_shared<TransformInformation>();
  for (auto& [key, animation] : _activeAnimationByTransform) animation->Detach();
  for (auto& [key, queue] : QueuedAnimationsByTransform) {
    for (const AnimationPtr& animation : queue) animation->Detach();
  }
}

void TransformVectorAnimationQueueController::AddAnimationGroups(const AnimationGroups& groups) {
  for (const AnimationGroupPtr& group : groups) {
    group->Information = Information;
    AddAnimationGroup(group);
  }
}

void TransformVectorAnimationQueueController::DoAnimations() {
  if (!_activeAnimationGroup) {
    if (_queuedAnimationGroups.empty()) return;
    _activeAnimationGroup = std::move(_queuedAnimationGroups.front());
    _queuedAnimationGroups.pop_front();
  }
  // Keeps the group alive: its actions may remove the view and destroy this queue.
  const AnimationGroupPtr group = _activeAnimationGroup;
  // The exchange empties the action, so it runs once although the group passes here on each call.
  if (const auto begin = std::exchange(group->BeforeGroupBegin, nullptr)) begin();
  group->DoAnimations();
  if (!group->DidFinish()) return;
  // Cleared before the completion runs, since that may destroy this object; no member is used
  // after it.
  _activeAnimationGroup = nullptr;
  if (group->OnGroupCompletion) group->OnGroupCompletion();
}

void TransformVectorAnimationQueueController::Detach() {
  Information = std::make_shared<TransformInformation>();
  if (_activeAnimationGroup) _activeAnimationGroup->Detach();
  for (const AnimationGroupPtr& group : _queuedAnimationGroups) group->Detach();
}
