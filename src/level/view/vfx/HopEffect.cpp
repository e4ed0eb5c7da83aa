/*
 * Decides which pieces can hop and spreads hops over the board. BoardShakeHop covers all pieces at
 * once, while the Ripple methods do their first step immediately and let LineStep or AreaStep
 * schedule the next one on the effect's view, one gap later. Each scheduled step carries its own
 * copy of the HopEffect, so the object that started a wave needn't outlive the call.
 */
#include "level/view/vfx/HopEffect.h"

#include "context/KQHelperEngine.h"
#include "level/match3/board/GeneratorLayer.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"

namespace {

bool ContainsPosition(const std::vector<CellPosition>& list, CellPosition position) {
  return std::ranges::find(list, position) != list.end();
}

}  // namespace

void HopEffect::Animate(const ElementContainerPtr& piece, const IBoardViewAccessor& board,
                        ElementAnimationOptions animation) {
  // HopAt passes null when a cell has nothing to hop, so Of has to accept null.
  auto* view = KQCellElementView::Of(piece);
  if (!view || !view->IsUsingASkeletonAsset() || !view->SpineAdapter->Animation) return;
  if (IsElementHoppable(piece, board)) view->QueueAnimation(animation);
}

bool HopEffect::IsElementHoppable(const ElementContainerPtr& element, const IBoardViewAccessor& board) {
  return element && element->GetCell() && !board.GetElementOnCellOnLayer<OverlayLayer>(element->GetCell());
}

ElementContainerPtr HopEffect::GetHoppableElementOnPosition(CellPosition position,
                                                            const IBoardViewAccessor& board) {
  const CellContainerPtr cell = board.GetCellView(position);
  ElementContainerPtr element = cell ? board.GetElementOnCellOnLayer<MainLayer>(cell) : nullptr;
  return IsElementHoppable(element, board) ? element : nullptr;
}

ElementAnimationOptions HopEffect::GetAnimation(const std::string& text) {
  return KQHelperEngine::SafeEnumParse(text, ElementAnimationOptions::HopBig);
}

void HopEffect::BoardShakeHop(const VFXInput& input, const std::string& overrideAnimation) {
  if (!input.ViewAccessor) return;
  const ElementAnimationOptions animation = GetAnimation(overrideAnimation);
  // Iterates over a copy: the end of an animation may change the board.
  for (const auto& container : input.ViewAccessor->GetElementViewAssociativity().Values()) {
    Animate(container, *input.ViewAccessor, animation);
  }
  BoardShakeEffect(input);
}

void HopEffect::BoardShakeEffect(const VFXInput& input) {
  // The cast also gives null for a null accessor, so this can be called directly, without the
  // check in BoardShakeHop.
  auto* board = dynamic_cast<KQBoardView*>(input.ViewAccessor);
  if (board && board->GridContainer) board->GridContainer->Hop();
}

bool HopEffect::IsOnBoard(CellPosition position) const {
  const Point size = _input->Layout->GetConstraintsOfBoard();
  return position.A >= 0 && position.A <= size.X && position.B >= 0 && position.B <= size.Y;
}

void HopEffect::HopAt(CellPosition position) const {
  // Only the Ripple methods check ViewAccessor and Layout. Delayed steps use both unchecked, so
  // the input must keep them until the wave ends.
  const IBoardViewAccessor& board = *_input->ViewAccessor;
  Animate(GetHoppableElementOnPosition(position, board), board, _animation);
}

void HopEffect::RippleLineClearHop(CellPosition center, const std::vector<int>& directions) const {
  if (!_input->ViewAccessor || !_input->Layout) return;
  // Keeps the directions that leave the line: if the match directions were {0, 1, 2, 3}, a line
  // along {0, 2} would leave {1, 3}.
  std::vector<int> beside = _input->Layout->GetAllMatchDirections();
  for (const int direction : directions) std::erase(beside, direction);
  for (const int direction : directions) LineStep(center, direction, beside);
}

void HopEffect::RippleAffectedLineClearHop(CellPosition center, const std::vector<int>& directions) const {
  if (!_input->ViewAccessor || !_input->Layout) return;
  // Hops along the line's own directions, so the pieces on the line move instead of those beside
  // it.
  for (const int direction : directions) LineStep(center, direction, directions);
}

void HopEffect::LineStep(CellPosition position, int direction, const std::vector<int>& hopDirections) const {
  for (const CellPosition neighbor :
       _input->Layout->GetAllNeighboringPositionsFromDirectionSet(position, hopDirections)) {
    HopAt(neighbor);
  }
  const CellPosition next = _input->Layout->GetNeighboringPositionFromDirection(position, direction);
  // Checked after the hops, so the last cell on the board still gets its step before the wave
  // ends.
  if (!_view || !IsOnBoard(next)) return;
  _view->Delay(
      [hop = *this, next, direction, hopDirections] { hop.LineStep(next, direction, hopDirections); }, _gap);
}

void HopEffect::RippleAreaClearHop(CellPosition center, int startingDepth, int hopDepth) const {
  if (!_input->ViewAccessor || !_input->Layout) return;
  const ICellRelationships& layout = *_input->Layout;
  Positions starts{center};
  // Moves the starting cells outwards. With startingDepth 0 the wave starts from the center
  // itself, with 1 from its neighbours. Duplicates are dropped, so each start is stepped from
  // once.
  for (int depth = 0; depth < startingDepth; ++depth) {
    Positions next;
    for (const CellPosition position : starts) {
      for (const CellPosition neighbor :
           layout.GetAllNeighboringPositionsFromDirectionSet(position, layout.GetAllDirections())) {
        if (!ContainsPosition(next, neighbor)) next.push_back(neighbor);
      }
    }
    starts = std::move(next);
  }
  // Shared by the branches of the wave and kept alive by their delayed steps, so a position
  // reached from several sides hops only once.
  const auto visited = std::make_shared<Positions>();
  for (const CellPosition start : starts) AreaStep(start, hopDepth, visited);
}

void HopEffect::AreaStep(CellPosition position, int hopDepth,
                         const std::shared_ptr<Positions>& visited) const {
  // Counts down the steps left: 2 becomes 1 and schedules another step, 1 becomes 0 and stops. 0
  // becomes -1 and -1 stays, which means no limit; then only the visited list and the board's edge
  // end the wave.
  const int next = hopDepth >= 0 ? hopDepth - 1 : hopDepth;
  const ICellRelationships& layout = *_input->Layout;
  for (const CellPosition neighbor :
       layout.GetAllNeighboringPositionsFromDirectionSet(position, layout.GetAllDirections())) {
    if (ContainsPosition(*visited, neighbor)) continue;
    visited->push_back(neighbor);
    HopAt(neighbor);
    if (!_view || !IsOnBoard(neighbor) || (next <= 0 && next != -1)) continue;
    _view->Delay([hop = *this, neighbor, next, visited] { hop.AreaStep(neighbor, next, visited); }, _gap);
  }
}
