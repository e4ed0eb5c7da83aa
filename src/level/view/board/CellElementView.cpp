/*
 * Runs the life of an element's view: setup, placement, drawing order, growth, movement and
 * removal. ApplyAttributes stores the element, loads the asset unless it is only a refresh, and
 * then informs the extensions. Scaling and movement are separate routines, so they can run side by
 * side, while a new one of either kind replaces its predecessor. Destroy ends the cycle, and Clean
 * makes the view ready for another element.
 */
#include "level/view/board/CellElementView.h"

#include "engine/core/Engine.h"
#include "level/view/board/IBoardViewAccessor.h"

void CellElementView::InitializeWithElement(const CellElementPtr& element, bool refreshOnly) {
  LastElement = element;
  if (refreshOnly) return;
  Initialize();
  LoadAsset(element);
}

bool CellElementView::Initialize() {
  // Sets the flag and reports whether it was clear before.
  return !std::exchange(IsInitialized, true);
}

void CellElementView::Clean() {
  LastElement = nullptr;
  LastContainer = nullptr;
  AnimationCtrl = std::make_shared<TransformVectorAnimationQueueController>();
  IsInitialized = false;
  // Extensions release what they hold before they are deleted. The element and container are
  // already null here, so Cleanup can't rely on them.
  for (const auto& extension : Extensions) extension->Cleanup();
  Extensions.clear();
}

void CellElementView::OnFrame() {
  if (!IsInitialized) return;
  // Keeps the queue alive: an action may return the view to the pool, which resets AnimationCtrl.
  const auto queue = AnimationCtrl;
  queue->DoAnimations();
}

void CellElementView::HandDisplayLayer(const std::string& layerName) {
  if (ActiveDisplayAdapter) ActiveDisplayAdapter->SetLayerName(layerName);
}

void CellElementView::HandleDisplayOrder(int order) {
  if (ActiveDisplayAdapter) ActiveDisplayAdapter->SetLayerOrder(order);
}

void CellElementView::Reposition(const CellContainerPtr& cell) {
  if (!cell) return;
  ParentPosition = cell->CellOffset;
  GetTransform().SetPosition(ParentPosition);
  // Told after the move, so that extensions can read the new position from the transform.
  for (const auto& extension : Extensions) extension->RespondToReposition();
}

void CellElementView::Reorder(const CellContainerPtr&, const ElementContainer* container,
                              int overrideNumber) {
  // Zero is a real override. With -1 and no container the current order stays.
  if (overrideNumber >= 0) {
    HandleDisplayOrder(overrideNumber);
  } else if (container) {
    HandleDisplayOrder(container->GetLayerOrder());
  }
}

void CellElementView::ApplyAttributes(const CellElementPtr& element, IBoardViewAccessor&, bool refreshOnly) {
  InitializeWithElement(element, refreshOnly);
  for (const auto& extension : Extensions) extension->ApplyAttributes(element, refreshOnly);
}

void CellElementView::AddExtension(std::unique_ptr<CellElementViewExtension> extension) {
  extension->View = this;
  extension->Accessor = ViewAccessor;
  Extensions.push_back(std::move(extension));
}

void CellElementView::Destroy() {
  // Calls a copy, so the running action stays valid even if OnDestroyAction is replaced meanwhile.
  if (const auto toPool = OnDestroyAction) {
    toPool();
  } else {
    Object().Destroy();
  }
}

std::optional<CellPosition> CellElementView::LastPosition() const {
  if (!LastContainer || !LastContainer->Container) return {};
  return LastContainer->Container->GetBoardPosition();
}

// Grows the view from nothing. The time is 0.1 s times the speed multiplier, so a multiplier of 2
// gives 0.2 s.
void CellElementView::Form(const CellElementPtr&) {
  GetTransform().SetLocalScale(0);
  ScaleToOne(nullptr, (ViewAccessor ? ViewAccessor->ActiveSpeedMultiplier() : 1) * 0.1f);
}

void CellElementView::ScaleToOne(WatcherPtr watcher, float duration) {
  _scaling.Stop();
  _scaling = StartRoutine(ScaleItemOne(watcher ? watcher->MakeMark() : nullptr, duration));
}

void CellElementView::DestroyAnimation(const CellElementPtr&, float duration) {
  // Stops a running growth animation first; otherwise the view would never shrink to zero.
  _scaling.Stop();
  _scaling = StartRoutine(DefaultDestroyAnimation(duration));
}

void CellElementView::MoveToCenter(WatcherPtr watcher, float duration) {
  StartMovement(FixReposition(watcher ? watcher->MakeMark() : nullptr, duration));
}

void CellElementView::StartMovement(Routine movement) {
  _moving.Stop();
  _moving = StartRoutine(std::move(movement));
}

// Interpolates from the current scale: from 0 with a duration of 0.4 s, the scale is 0.25 after
// 0.1 s. A view already at full size skips the loop and reports its end at once. A duration of
// zero jumps to the end without dividing.
Routine CellElementView::ScaleItemOne(std::function<void()> onEnd, float duration) {
  const Vec3 from = GetTransform().LocalScale(), to{1, 1, 1};
  // Held by reference, so that time.Now is current again after each wait.
  const FrameTime& time = GetEngine().Time();
  const double start = time.Now;
  while (!GetTransform().LocalScale().IsNear(to)) {
    const float elapsed = static_cast<float>(time.Now - start);
    GetTransform().SetLocalScale(elapsed >= duration ? to : Lerp(from, to, elapsed / duration));
    co_await NextFrame();
  }
  if (onEnd) onEnd();
}

Routine CellElementView::DefaultDestroyAnimation(float duration) {
  co_await Seconds(duration / 10);
  const FrameTime& time = GetEngine().Time();
  const double start = time.Now;
  do {
    const float elapsed = static_cast<float>(time.Now - start);
    GetTransform().SetLocalScale(elapsed >= duration ? 0 : 1 - elapsed / duration);
    co_await NextFrame();
  } while (!GetTransform().LocalScale().IsNear({}));
  // Comes last, since the view may already be back in the pool afterwards.
  Destroy();
}

Routine CellElementView::FixReposition(std::function<void()> onArrival, float duration) {
  const Curve curve = Curve::EaseInOut(0, 0, 1, 1);
  // The target is fixed at the start; later changes to ParentPosition don't redirect a running
  // movement.
  const Vec3 from = GetTransform().Position(), to = ParentPosition;
  const FrameTime& time = GetEngine().Time();
  const double start = time.Now;
  while (!GetTransform().Position().IsNear(to)) {
    const float elapsed = static_cast<float>(time.Now - start);
    // Also keeps a duration of zero from reaching the division below.
    if (elapsed >= duration) break;
    GetTransform().SetPosition(Lerp(from, to, curve.Evaluate(elapsed / duration)));
    co_await NextFrame();
  }
  // Lands exactly on the target, as the loop can end merely near it or when time runs out.
  GetTransform().SetPosition(to);
  if (onArrival) onArrival();
}
