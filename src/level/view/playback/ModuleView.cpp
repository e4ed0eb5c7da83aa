/*
 * Gives a level view its life cycle, its extensions and its movement routines. Per-frame work,
 * cleaning and packages pass through the extensions in the order they were added, and a package
 * stops at the first one that accepts it. The view itself handles a package only when no extension
 * does. Delays and durations are scaled by the controller's speed factor, which is 1 while the
 * view has no accessor.
 */
#include "level/view/playback/ModuleView.h"

#include <stdexcept>

#include "engine/core/Engine.h"

ModuleView::~ModuleView() = default;

void ModuleView::OnCreate() {
  DoAwakeSetup();
  // Comes after DoAwakeSetup; a view that blocks the start keeps the flag as its setup left it and
  // must set it itself.
  if (!DoesBlockReadyForStart()) IsReadyForStart = true;
}

void ModuleView::OnFrame() {
  // Extensions get their DoUpdateCycle from the base version of this call, so an override that
  // leaves out the base call silences them.
  DoUpdateCycle();
  for (ModuleViewExtension* extension : GetExtensions()) extension->OnUpdate();
}

void ModuleView::OnDestroy() {
  if (Accessor) Accessor->RemoveView(*this);
  Accessor = nullptr;
}

void ModuleView::DoUpdateCycle() {
  for (ModuleViewExtension* extension : GetExtensions()) extension->DoUpdateCycle();
}

void ModuleView::Clean() {
  for (ModuleViewExtension* extension : GetExtensions()) extension->Clean();
}

void ModuleView::AddExtension(std::shared_ptr<ModuleViewExtension> extension) {
  // The reference is taken before the pointer is moved into the map, and typeid on it yields the
  // derived class, which serves as the key.
  ModuleViewExtension& added = *extension;
  added.Parent = this;
  if (!_extensions.Add(typeid(added), std::move(extension))) {
    throw std::logic_error("a view has one extension of a class at most");
  }
  added.AddedToModule(*this);
}

ModuleViewExtension* ModuleView::FindExtension(std::type_index extensionClass) const {
  const auto* found = _extensions.Find(extensionClass);
  return found ? found->get() : nullptr;
}

// Returns a separate list, so callers can loop over it while a callback adds another extension.
std::vector<ModuleViewExtension*> ModuleView::GetExtensions() const {
  std::vector<ModuleViewExtension*> extensions;
  extensions.reserve(_extensions.size());
  for (const auto& [extensionClass, extension] : _extensions) extensions.push_back(extension.get());
  return extensions;
}

bool ModuleView::IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const {
  for (const auto& [extensionClass, extension] : _extensions) {
    if (extension->IsAppropriateUpdaterForPackage(package)) return true;
  }
  return DoesViewRespondToPackage(package);
}

void ModuleView::DoUpdate(const WatcherPtr& watcher) {
  for (ModuleViewExtension* extension : GetExtensions()) {
    if (!extension->IsAppropriateUpdaterForPackage(*watcher->Package)) continue;
    extension->DoUpdate(watcher);
    return;
  }
  if (DoesViewRespondToPackage(*watcher->Package)) DoUpdateOnView(watcher);
}

void ModuleView::ClearTransform(Transform& transform) {
  transform.SetLocalPosition({});
  transform.SetLocalRotation(0);
  transform.SetLocalScale(1);
}

void ModuleView::Delay(Action action, float time) {
  Component::Delay(std::move(action), time * SpeedMultiplier());
}

namespace {

Routine MoveInStraightLine(Handle<Transform> item, Vec3 to, float duration) {
  if (!item) co_return;
  const FrameTime& time = Engine::Current().Time();
  const Vec3 from = item->Position();
  const double start = time.Now;
  bool isOver = false;
  while (item && !isOver && !item->Position().IsNear(to)) {
    const float elapsed = static_cast<float>(time.Now - start);
    // Checked before the division, so a duration of 0 jumps straight to the target. With a
    // duration of 0.5, an elapsed 0.25 puts the item halfway. The handle is tested again after
    // each frame because the item may be destroyed in between.
    isOver = elapsed >= duration;
    item->SetPosition(isOver ? to : Lerp(from, to, elapsed / duration));
    co_await NextFrame();
  }
}

}  // namespace

Routine ModuleView::MoveItemAnimation(Handle<Transform> item, Vec3 toPosition, float duration,
                                      Action onCompletion, float delayBeforeCompletion) {
  // Read once, so the move and the wait use the same factor even if the speed changes midway. The
  // completion runs even if the item has vanished.
  const float speed = SpeedMultiplier();
  co_await MoveInStraightLine(item, toPosition, duration * speed);
  if (delayBeforeCompletion > 0) co_await Seconds(delayBeforeCompletion * speed);
  if (onCompletion) onCompletion();
}

Routine ModuleView::MoveAndDestroyItemAnimation(Handle<Transform> item, Vec3 toPosition, float duration,
                                                float delayBeforeDestroy, Action onDestroyAction) {
  co_await MoveInStraightLine(item, toPosition, duration * SpeedMultiplier());
  // The factor is read again here, so a speed change during the move affects this wait. The item
  // is left as it is; only the action decides what becomes of it.
  co_await ItemDestroyAnimation(delayBeforeDestroy, std::move(onDestroyAction));
}

Routine ModuleView::ItemDestroyAnimation(float delayBeforeDestroy, Action onDestroyAction) {
  return RunAfter(delayBeforeDestroy * SpeedMultiplier(), std::move(onDestroyAction));
}
