/*
 * Animates the whole board in rings that spread from a start cell, for the entrance of a level and
 * for shuffles. Initialize computes the rings once from the empty grid; the start methods turn
 * them into the views that are on the board at that moment, and coroutines play them ring by ring.
 * StartCreationAnimation has to run before StartWaveAnimation, which uses the views it stored. A
 * shuffle has two coroutines: the first hides the pieces, and the second moves them and shows them
 * again.
 */
#include "level/view/animation/BoardExpansiveAnimationsController.h"

#include "level/view/board/IElementEntranceExtension.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/vfx/HopEffect.h"
#include "presentation/audio/BaseAudioManager.h"

namespace {

constexpr float WaveStep = 0.05f;
constexpr float ShuffleStep = 0.06f;

std::vector<CellPosition> NewPositions(const BoardShuffleUpdatePackage& shuffle) {
  std::vector<CellPosition> positions;
  if (!shuffle.NewPositionsAfterTheShuffle) return positions;
  for (const auto& entry : *shuffle.NewPositionsAfterTheShuffle) {
    positions.push_back(entry.PositionTheElementIsMovedTo);
  }
  return positions;
}

bool ContainsView(const BoardExpansiveAnimationsController::ViewGroups& groups,
                  const KQCellElementView* view) {
  return std::ranges::any_of(groups, [view](const auto& group) {
    return std::ranges::any_of(group, [view](const auto& one) { return one.Get() == view; });
  });
}

void Reorder(const KQCellElementView& view, int overrideNumber) {
  if (view.LastContainer) view.LastContainer->Reorder(overrideNumber);
}

}  // namespace

// Without a grid both group lists stay empty, and the creation and shuffle animations then return
// without doing anything.
void BoardExpansiveAnimationsController::Initialize() {
  const BoardLayout* layout = EmptyGridLayout();
  if (!layout) return;
  _wavePositionsByAnimationGroup =
      SetupAnimationGroups({0, 0}, [layout](const Cell& cell) { return layout->GetAllNeighbors(cell); });
  _shufflePositionsByAnimationGroup = SetupAnimationGroups({4, 4}, [layout](const Cell& cell) {
    return layout->GetAllNeighborsFromDirectionSet(cell, layout->GetAllMatchDirections());
  });
}

// Breadth-first search: group 0 is the start cell, and group n holds the cells that are n neighbor
// steps away. Cells that can't be reached from the start are in no group, and a missing start cell
// gives no groups at all.
BoardExpansiveAnimationsController::Groups BoardExpansiveAnimationsController::SetupAnimationGroups(
    CellPosition start, const std::function<std::vector<Cell*>(const Cell& cell)>& findNeighbors) const {
  const Cell* first = EmptyGridLayout()->GetCellForPosition(start);
  if (!first) return {};
  std::set<const Cell*> visited = {first};
  Groups groups;
  std::vector<const Cell*> ring = {first};
  while (!ring.empty()) {
    Positions& positions = groups.emplace_back();
    std::vector<const Cell*> next;
    for (const Cell* cell : ring) {
      positions.push_back(cell->GetPosition());
      for (const Cell* neighbor : findNeighbors(*cell)) {
        // Marked when found and not when visited, so a cell with two neighbors in the current ring
        // is still added only once.
        if (visited.insert(neighbor).second) next.push_back(neighbor);
      }
    }
    ring = std::move(next);
  }
  return groups;
}

BoardExpansiveAnimationsController::ViewGroups BoardExpansiveAnimationsController::BuildAnimationViewsList(
    const Groups& groups, const Positions* optionalIncludeList) const {
  ViewGroups result;
  for (const Positions& positions : groups) {
    std::vector<Handle<KQCellElementView>> views;
    for (const CellPosition position : positions) {
      // A null list lets all positions through, while an empty list lets none through.
      if (optionalIncludeList &&
          std::ranges::find(*optionalIncludeList, position) == optionalIncludeList->end()) {
        continue;
      }
      if (auto* view = KQCellElementView::Of(HopEffect::GetHoppableElementOnPosition(position, *Accessor))) {
        views.emplace_back(view);
      }
    }
    // Empty groups at the front are dropped so that the animation starts at once, but those in the
    // middle stay to keep the rhythm. Group sizes 0, 2, 0, 1, 0 become 2, 0, 1.
    if (!views.empty() || !result.empty()) result.push_back(std::move(views));
  }
  while (!result.empty() && result.back().empty()) result.pop_back();
  return result;
}

void BoardExpansiveAnimationsController::StartCreationAnimation(const WatcherPtr& watcher) {
  if (_wavePositionsByAnimationGroup.empty()) return;
  _waveElements = BuildAnimationViewsList(_wavePositionsByAnimationGroup);
  for (const auto& [id, element] : Accessor->GetElementViewAssociativity()) {
    KQCellElementView* view = KQCellElementView::Of(element);
    auto* entrance = view ? view->GetExtension<IElementEntranceExtension>() : nullptr;
    // Elements outside the wave are prepared too, and are told that no ring will start them.
    if (entrance) entrance->PrepareForEntranceAnimation(watcher, ContainsView(*_waveElements, view));
  }
}

bool BoardExpansiveAnimationsController::StartWaveAnimation(const WatcherPtr& watcher) {
  if (!_waveElements) {
    watcher->MarkCompleted();
    return false;
  }
  Accessor->DoCoroutine(DoWaveAnimation(*_waveElements, watcher));
  return true;
}

// Takes its arguments by value, because the coroutine continues after the caller has returned. A
// view can disappear during a wait, so each handle is tested just before use.
Routine BoardExpansiveAnimationsController::DoWaveAnimation(ViewGroups views, WatcherPtr watcher) {
  for (const auto& group : views) {
    for (const auto& view : group) {
      if (!view) continue;
      if (auto* entrance = view->GetExtension<IElementEntranceExtension>()) {
        entrance->DoEntranceAnimation(watcher);
      } else {
        view->QueueAnimation(ElementAnimationOptions::Wave);
      }
    }
    co_await Seconds(WaveStep);
  }
  // Marks that the last ring has been started, not that its animations have ended. Entrance
  // extensions get the watcher themselves.
  watcher->MarkCompleted();
}

void BoardExpansiveAnimationsController::StartShuffleAnimation(ShufflePtr shuffle,
                                                               const WatcherPtr& watcher) {
  if (_shufflePositionsByAnimationGroup.empty() || !shuffle->NewPositionsAfterTheShuffle) return;
  BaseAudioManager::PlayAudio("sfx_game_shuffle");
  // One mark comes from hiding the pieces and one from showing them, so the watcher isn't done
  // between the two halves.
  watcher->RequireMarks(2);
  const Positions positions = NewPositions(*shuffle);
  // The views are collected before the coroutine starts, so the pointer to the local list isn't
  // used after this method returns.
  Accessor->DoCoroutine(DoShuffleAnimation(
      BuildAnimationViewsList(_shufflePositionsByAnimationGroup, &positions), watcher, shuffle));
}

void BoardExpansiveAnimationsController::StartForcedShuffleAnimation(
    std::vector<ElementShufflePackage> newPositions, const WatcherPtr& watcher) {
  auto shuffle = std::make_shared<BoardShuffleUpdatePackage>();
  shuffle->NewPositionsAfterTheShuffle = std::move(newPositions);
  StartShuffleAnimation(std::move(shuffle), watcher);
}

Routine BoardExpansiveAnimationsController::DoShuffleAnimation(ViewGroups views, WatcherPtr watcher,
                                                               ShufflePtr shuffle) {
  // Counts all views before the first one leaves, so the swap can't start while later rings still
  // wait. With rings of 1 and 4 views, the fifth callback starts it.
  auto remaining = std::make_shared<size_t>(0);
  for (const auto& group : views) *remaining += group.size();
  const auto swap = [this, board = Handle<Transform>(&Parent->GetTransform()), watcher, shuffle] {
    // The board may be destroyed before the shuffle ends.
    if (board) Accessor->DoCoroutine(DoShuffleSwap(watcher, shuffle));
  };
  // Without views no callback would ever start the swap, yet the layout still has to change.
  if (*remaining == 0) swap();
  for (const auto& group : views) {
    for (const auto& view : group) {
      // A busy piece may drop the request. SettleOnce still counts it as done.
      const auto onLeft = KQCellElementView::SettleOnce([view, remaining, swap] {
        if (view) view->Object().SetActive(false);
        if (--*remaining == 0) swap();
      });
      if (!view) continue;
      Reorder(*view, KQCellElementView::OnBoardAnimationOrder);
      view->QueueAnimation(ElementAnimationOptions::ShuffleOut, onLeft);
    }
    co_await Seconds(ShuffleStep);
  }
  watcher->MarkCompleted();
}

Routine BoardExpansiveAnimationsController::DoShuffleSwap(WatcherPtr watcher, ShufflePtr shuffle) {
  // The cast isn't checked at run time, so this controller needs an accessor that is a
  // MatchThreeBoardView.
  auto& board = static_cast<MatchThreeBoardView&>(*Accessor);
  board.DoSimpleShuffle(*shuffle);
  const Positions positions = NewPositions(*shuffle);
  // Collected again after the shuffle, because the same positions now hold other pieces.
  const ViewGroups views = BuildAnimationViewsList(_shufflePositionsByAnimationGroup, &positions);
  // Relies on StartShuffleAnimation, which returns early when the new positions aren't set.
  for (const auto& entry : *shuffle->NewPositionsAfterTheShuffle) {
    const ElementContainerPtr element = Accessor->GetElementView(entry.ShouldMoveToThisPositionElementId);
    KQCellElementView* view = KQCellElementView::Of(element);
    if (!view) continue;
    board.AdjustInactivityOnCell(element, element->GetCell());
    // Pieces under an overlay have no entrance animation.
    if (ContainsView(views, view)) continue;
    view->Object().SetActive(true);
    element->Reorder(-1);
  }
  // Runs through the rings backwards: pieces left from the start cell outwards and now return from
  // the outermost ring inwards.
  for (auto group = views.rbegin(); group != views.rend(); ++group) {
    for (const auto& view : *group) {
      if (!view) continue;
      view->Object().SetActive(true);
      Reorder(*view, KQCellElementView::OnBoardAnimationOrder);
      view->QueueAnimation(ElementAnimationOptions::ShuffleIn, KQCellElementView::SettleOnce([view] {
                             if (view) Reorder(*view, -1);
                           }));
    }
    co_await Seconds(ShuffleStep);
  }
  watcher->MarkCompleted();
}
