#pragma once

#include <string>
#include <vector>

#include "level/view/board/CellContainer.h"
#include "level/view/board/ElementAnimationOptions.h"
#include "level/view/vfx/VFXView.h"

/// Pieces that hop around a blast: all at once, or in waves whose steps wait on the effect that started them
/// and end with it.
class HopEffect {
 public:
  /// An empty override is the big hop.
  HopEffect(VFXView& view, VFXInputPtr input, const std::string& overrideAnimation, float gap)
      : _view(&view), _input(std::move(input)), _animation(GetAnimation(overrideAnimation)), _gap(gap) {}

  /// Every piece hops and the board bounces.
  static void BoardShakeHop(const VFXInput& input, const std::string& overrideAnimation);
  static void BoardShakeEffect(const VFXInput& input);
  /// One piece, if it is hoppable and has a skeleton.
  static void Animate(const ElementContainerPtr& piece, const IBoardViewAccessor& board,
                      ElementAnimationOptions animation);
  /// False for an element without a cell, or under an overlay.
  static bool IsElementHoppable(const ElementContainerPtr& element, const IBoardViewAccessor& board);
  /// The hoppable element on the main layer; null if there is none.
  static ElementContainerPtr GetHoppableElementOnPosition(CellPosition position,
                                                          const IBoardViewAccessor& board);

  /// Those beside the line.
  void RippleLineClearHop(CellPosition center, const std::vector<int>& directions) const;
  /// Those on the line.
  void RippleAffectedLineClearHop(CellPosition center, const std::vector<int>& directions) const;
  /// In rings that begin that deep around the center. No depth, or 0, spreads over the whole board.
  void RippleAreaClearHop(CellPosition center, int startingDepth, int hopDepth) const;

 private:
  using Positions = std::vector<CellPosition>;
  static ElementAnimationOptions GetAnimation(const std::string& text);
  void LineStep(CellPosition position, int direction, const std::vector<int>& hopDirections) const;
  void AreaStep(CellPosition position, int hopDepth, const std::shared_ptr<Positions>& visited) const;
  bool IsOnBoard(CellPosition position) const;
  void HopAt(CellPosition position) const;

  Handle<VFXView> _view;
  VFXInputPtr _input;
  ElementAnimationOptions _animation;
  float _gap;
};
