/*
 * Hides a harvest collector when the board is complete and later lets it enter with a wave
 * animation, during which it is drawn above the board. The watcher waits for the wave's end
 * through one mark.
 */
#include "level/view/board/HarvestCollectorViewExtension.h"

#include "level/rules/elements/HarvestCollector.h"
#include "level/view/board/IBoardViewAccessor.h"
#include "level/view/board/KQCellElementView.h"

bool HarvestCollectorViewExtension::Supports(const CellElement& element) const {
  return As<HarvestCollector>(&element);
}

void HarvestCollectorViewExtension::PrepareForEntranceAnimation(const WatcherPtr&, bool willEnter) {
  View->SetAlpha(willEnter ? 0 : 1);
}

void HarvestCollectorViewExtension::DoEntranceAnimation(const WatcherPtr& watcher) {
  auto* view = dynamic_cast<KQCellElementView*>(View);
  const ElementContainerPtr container = Accessor->GetElementView(View->LastElement.get());
  // Without a suitable view or container there is no wave, so the element is shown at once and no
  // mark is required.
  if (!view || !container) return View->SetAlpha(1);
  container->Reorder(KQCellElementView::AboveBoardSpecialAnimationOrder);
  watcher->RequireMarks(1);
  view->QueueAnimation(KQCellElementView::Animation::Wave,
                       KQCellElementView::SettleOnce([container, mark = watcher->MakeMark()] {
                         // Ends the raised drawing order set before the wave, then lets the
                         // watcher go on.
                         container->Reorder(-1);
                         mark();
                       }));
  // Shown slightly later, because the first frame would still show the setup pose.
  Accessor->Delay(
      [shown = Handle<CellElementView>(View)] {
        // The handle is checked because the view may be destroyed during the delay.
        if (shown) shown->SetAlpha(1);
      },
      0.01f);
}
