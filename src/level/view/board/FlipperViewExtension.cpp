/*
 * Plays the turning of a plate and keeps the pieces on it in step. The package tells whether the
 * plate starts full: then its pieces ride on the plate, fade from sight and are destroyed at the
 * end; otherwise new pieces are created hidden, ride along and are revealed. Both ways share a
 * `Flip` object between the delayed alpha change and the completion of the plate's animation, and
 * whichever runs later must respect what the other has done.
 */
#include "level/view/board/FlipperViewExtension.h"

#include "engine/skeleton/SkeletonRenderer.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/view/board/KQCellElementView.h"

/// State of one turning plate.
struct FlipperViewExtension::Flip {
  // Set by `End`. The delayed alpha changes check it, so that they don't touch the pieces after
  // the flip has finished.
  bool IsOver = false;
  Handle<KQCellElementView> Flipper;
  std::vector<Handle<KQCellElementView>> Items;
  Mark OnEnd;

  // Hangs the piece on a bone of the plate's skeleton, so that it moves with the plate. `Flipper`
  // must be set before, which `Begin` does. A piece without a bone follower is still remembered,
  // because its alpha has to change too.
  void Carry(KQCellElementView* item) {
    if (!item) return;
    if (item->BoneFollower && Flipper->SpineAdapter->Renderer) {
      item->BoneFollower->Skeleton = Flipper->SpineAdapter->Renderer.Get();
      item->BoneFollower->Bone = "Target_GamePiece";
    }
    Items.emplace_back(item);
  }
  void SetAlpha(float alpha) {
    for (const auto& item : Items) {
      if (item) item->SetAlpha(alpha);
    }
  }
  // Restores the normal speed that `Begin` may have raised. The plate's view can be gone by now,
  // hence the checks.
  void End() {
    IsOver = true;
    if (Flipper && Flipper->SpineAdapter->Renderer) Flipper->SpineAdapter->Renderer->TimeScale = 1;
  }
};

FlipperViewExtension::FlipperViewExtension() {
  Packages.On<FlipperObstacleUpdatePackage>(
      [this](const FlipperObstacleUpdatePackage& update, const WatcherPtr&, const Mark& mark) {
        const ElementContainerPtr container = Accessor->GetElementView(update.FlipperObstacleId);
        KQCellElementView* flipper = KQCellElementView::Of(container);
        if (!flipper) return;
        if (update.FlipperStartsEventAsFull) {
          FlipToBack(update, *flipper, mark);
        } else {
          FlipToFront(update, container->GetCell(), *flipper, mark);
        }
      });
}

std::shared_ptr<FlipperViewExtension::Flip> FlipperViewExtension::Begin(
    const FlipperObstacleUpdatePackage& update, KQCellElementView& flipper, const Mark& mark) const {
  auto flip = std::make_shared<Flip>();
  flip->Flipper = &flipper;
  flip->OnEnd = mark;
  // Without animation the flip still runs, only 99 times as fast, so the same completion code does
  // the cleanup.
  if (update.DisableAnimation && flipper.SpineAdapter->Renderer)
    flipper.SpineAdapter->Renderer->TimeScale = 99;
  return flip;
}

void FlipperViewExtension::FlipToBack(const FlipperObstacleUpdatePackage& update, KQCellElementView& flipper,
                                      const Mark& mark) {
  const auto flip = Begin(update, flipper, mark);
  std::vector<ElementContainerPtr> containers;
  // The containers are collected now and captured by the completion, which needs them to destroy
  // the pieces.
  for (const auto& item : update.ItemsOnFlipperObstacle) {
    containers.push_back(Accessor->GetElementView(item->UniqueId()));
    flip->Carry(KQCellElementView::Of(containers.back()));
  }
  // Hides the pieces 0.1 seconds into the flip, while the plate is turning. If the flip has
  // already ended, this does nothing.
  Accessor->Delay(
      [flip] {
        if (!flip->IsOver) flip->SetAlpha(0);
      },
      0.1f);
  // Selects the idle animation that follows the flip: it shows the plate's other side.
  flipper.AddState(ElementStateOptions::Down);
  const auto end = [this, flip, containers, board = Handle<Transform>(&Parent->GetTransform())] {
    flip->End();
    // The board may be destroyed before the flip ends.
    if (!board) return;
    for (const auto& container : containers) static_cast<BoardView&>(*Accessor).DestroyItem(container, true);
  };
  flipper.QueueAnimation(ElementAnimationOptions::FlipperFullToEmpty, KQCellElementView::SettleOnce(end));
}

void FlipperViewExtension::FlipToFront(const FlipperObstacleUpdatePackage& update,
                                       const CellContainerPtr& cell, KQCellElementView& flipper,
                                       const Mark& mark) {
  const auto flip = Begin(update, flipper, mark);
  for (const auto& item : update.ItemsOnFlipperObstacle) {
    const ElementContainerPtr container = Accessor->CreateElementContainer(*item, cell);
    // An item for which no container can be created is skipped, and the others still turn with the
    // plate.
    if (!container) continue;
    Accessor->CreateElementViewInContainer(container);
    flip->Carry(KQCellElementView::Of(container));
  }
  // The new pieces would otherwise be visible before the plate has turned far enough to show them.
  // They appear after 0.4 seconds, or at the end of the flip if that comes first, as in a sped-up
  // flip.
  flip->SetAlpha(0);
  Accessor->Delay(
      [flip] {
        if (!flip->IsOver) flip->SetAlpha(1);
      },
      0.4f);
  flipper.RemoveState(ElementStateOptions::Down, true);
  const auto end = [flip] {
    flip->End();
    flip->SetAlpha(1);
    for (const auto& item : flip->Items) {
      if (!item) continue;
      // Releases the piece from the plate's bone before its transform is reset, since a follower
      // that is still attached could move it again.
      if (item->BoneFollower) {
        item->BoneFollower->Skeleton = nullptr;
        item->BoneFollower->Bone.clear();
      }
      // Resets the transform, because an interrupted flip may leave the piece halfway.
      Transform& place = item->GetTransform();
      place.SetPosition(item->ParentPosition);
      place.SetLocalRotation(0);
      place.SetLocalScale(1);
    }
  };
  flipper.QueueAnimation(ElementAnimationOptions::FlipperEmptyToFull, KQCellElementView::SettleOnce(end));
}
