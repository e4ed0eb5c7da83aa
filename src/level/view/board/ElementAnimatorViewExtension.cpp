/*
 * Keeps one animation queue per element view and advances the queues once per update. Groups added
 * for a view that is already animated join its existing queue; a finished queue is dropped at the
 * end of the update. Detaching cuts a queue's tie to the view but keeps it in the list until it
 * has run out.
 */
#include "level/view/board/ElementAnimatorViewExtension.h"

#include <algorithm>

#include "level/view/board/CellElementView.h"

void ElementAnimatorViewExtension::AddAnimations(const AnimationGroups& groups,
                                                 const ElementContainerPtr& container) {
  CellElementView* view = container ? container->GetView() : nullptr;
  if (!view) return;
  // Detached entries hold a null view, so a reused view doesn't find its former queue here and
  // gets a new one.
  auto entry = std::ranges::find(_playing, view, [](const Entry& entry) { return entry.View.Get(); });
  if (entry == _playing.end()) {
    auto queue = std::make_shared<TransformVectorAnimationQueueController>();
    queue->AddTransform(ElementContainerTransform, &view->GetTransform(), true);
    if (view->ActiveDisplayAdapter) {
      queue->AddTransform(ElementRendererTransform, view->ActiveDisplayAdapter->GetTransform(), false);
    }
    entry = _playing.insert(_playing.end(), Entry{view, std::move(queue)});
  }
  entry->Queue->AddAnimationGroups(groups);
}

void ElementAnimatorViewExtension::OnUpdate() {
  // Iterates over a copy, since completions may start new animations.
  for (const Entry& entry : std::vector<Entry>(_playing)) entry.Queue->DoAnimations();
  std::erase_if(_playing, [](const Entry& entry) { return entry.Queue->IsDone(); });
}

void ElementAnimatorViewExtension::Detach(CellElementView& view) {
  for (Entry& entry : _playing) {
    if (entry.View.Get() != &view) continue;
    entry.Queue->Detach();
    entry.View = nullptr;
  }
  // The view's own unfinished controller is adopted without a view, so that `OnUpdate` keeps
  // advancing it to its end.
  if (!view.AnimationCtrl->IsDone()) _playing.push_back({nullptr, view.AnimationCtrl});
}
