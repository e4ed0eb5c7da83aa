#include "level/view/board/ObstacleViewExtension.h"

#include "level/match3/elements/OpaqueWrapper.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/powerups/LineClearEffectPackage.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"

bool ObstacleViewExtension::IsAppropriateUpdaterForPackage(const BaseUpdatePackage& package) const {
  return As<FormElementUpdatePackage>(&package) || As<TransformElementUpdatePackage>(&package);
}

void ObstacleViewExtension::DoUpdate(const WatcherPtr& watcher) {
  auto& board = static_cast<MatchThreeBoardView&>(*Accessor);
  if (watcher->PackageAs<GlowingTransformElement>()) {
    DoColorTransformElement(watcher);
    watcher->MarkCompleted();
    return;
  }
  if (const auto* transform = watcher->PackageAs<TransformElementUpdatePackage>()) {
    board.DoTransformElement(*transform);
  } else if (const auto* form = watcher->PackageAs<FormElementUpdatePackage>()) {
    board.DoFormation(*form);
  }
  Accessor->Delay(watcher->MakeMark(), _basicDelay);
}

float ObstacleViewExtension::GetCompletionDelayForItemRemoval(const CellElement* element) {
  return As<OpaqueWrapper>(element) ? 0.8f : _basicDelay;
}

void ObstacleViewExtension::DoColorTransformElement(const WatcherPtr& watcher) {
  const auto& package = *watcher->PackageAs<GlowingTransformElement>();
  static_cast<MatchThreeBoardView&>(*Accessor).DoTransformElement(package);
  const auto container =
      package.NewElement ? Accessor->GetElementView(package.NewElement->UniqueId()) : nullptr;
  auto* view = KQCellElementView::Of(container);
  if (!view) return;
  watcher->RequireMarks(1);
  const WatcherPtr parent = watcher->GetParent();
  const bool isByPop = parent && parent->PackageAs<RandomLineClearPopEffectPackage>();
  view->QueueAnimation(isByPop ? ElementAnimationOptions::FormVariant : ElementAnimationOptions::Glow);
  Accessor->Delay(watcher->MakeMark(), 0.667f);
}
