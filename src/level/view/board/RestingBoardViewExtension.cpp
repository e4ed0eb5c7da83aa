/*
 * Lets a random piece wave every 1.2 to 2.8 seconds while the level isn't blocked. DoUpdateCycle
 * compares the engine's time with _next and draws a new time before each attempt, even if that
 * attempt then finds no suitable piece.
 */
#include "level/view/board/RestingBoardViewExtension.h"

#include "engine/core/Engine.h"
#include "framework/values/GlobalRandomManager.h"
#include "level/view/board/IElementEntranceExtension.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/playback/LevelViewController.h"
#include "level/view/vfx/HopEffect.h"

void RestingBoardViewExtension::DoUpdateCycle() {
  const auto* level = dynamic_cast<const LevelViewController*>(Parent->GetAccessor());
  const double now = Engine::Current().Time().Now;
  const bool isResting = level && !level->IsBlocked();
  if (isResting && now < _next) return;
  // While the level is blocked, this moves the time ahead in each cycle, so the next wave comes at
  // least 1.2 seconds after the last blocked cycle.
  _next = now + GlobalRandomManager::RandDouble(1.2, 2.8);
  if (!isResting) return;
  const auto pieces = Accessor->GetElementViewAssociativity().Values();
  if (pieces.empty()) return;
  const auto& piece =
      pieces[static_cast<size_t>(GlobalRandomManager::RandNumber(0, static_cast<int>(pieces.size())))];
  // The wave of some pieces is their entrance at the start of a level, which starts at size 0.
  const KQCellElementView* view = KQCellElementView::Of(piece);
  if (view && view->GetExtension<IElementEntranceExtension>()) return;
  HopEffect::Animate(piece, *Accessor, ElementAnimationOptions::Wave);
}
