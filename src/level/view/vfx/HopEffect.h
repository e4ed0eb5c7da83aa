#pragma once

#include <string>
#include <vector>

#include "level/view/board/CellContainer.h"
#include "level/view/board/ElementAnimationOptions.h"
#include "level/view/vfx/VFXView.h"

/// Makes pieces hop, all at once or in waves. A wave stops if the effect that started it is removed.
class HopEffect {
 public:
  /// Without an override the big hop is used.
  HopEffect(VFXView& view, VFXInputPtr input, const std::string& overrideAnimation, float gap)
      : _view(&view), _input(std::move(input)), _animation(GetAnimation(overrideAnimation)), _gap(gap) {}

  /// Lets the pieces hop and the board bounce.
  static void BoardShakeHop(const VFXInput& input, const std::string& overrideAnimation);
  static void BoardShakeEffect(const VFXInput& input);
  /// Animates the piece if it is hoppable and has a skeleton.
  static void Animate(const ElementContainerPtr& piece, const IBoardViewAccessor& board,
                      ElementAnimationOptions animation);
  /// Returns false for elements without a cell and in cells with an overlay.
  static bool IsElementHoppable(const ElementContainerPtr& element, const IBoardViewAccessor& board);
  /// Returns the hoppable element on the main layer, or null.
  static ElementContainerPtr GetHoppableElementOnPosition(CellPosition position,
                                                          const IBoardViewAccessor& board);

  /// Animates the direct neighbours of each cell on the line. Skips neighbours in one of the `directions`.
  void RippleLineClearHop(CellPosition center, const std::vector<int>& directions) const;
  /// Animates the pieces on the line.
  void RippleAffectedLineClearHop(CellPosition center, const std::vector<int>& directions) const;
  /// Animates the pieces ring by ring, from the center outwards. The first step covers startingDepth + 1
  /// rings. hopDepth: number of steps; 0 or -1: up to the board's edge.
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
