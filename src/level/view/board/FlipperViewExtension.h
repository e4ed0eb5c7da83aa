/*
 * Declares the board extension that reacts to flipper updates, with one method for each direction
 * of the turn and a shared state object for the flip in progress.
 */
#pragma once

#include "level/view/board/BoardView.h"

class FlipperObstacleUpdatePackage;
class KQCellElementView;

/// Turns plates over, together with the pieces on them.
class FlipperViewExtension : public BoardViewExtension {
 public:
  FlipperViewExtension();

 private:
  using Mark = PackageHandlers::Mark;
  // Defined in the source file. It is held by shared pointers because delayed actions and
  // completions outlive the method that starts the flip.
  struct Flip;
  std::shared_ptr<Flip> Begin(const FlipperObstacleUpdatePackage& update, KQCellElementView& flipper,
                              const Mark& mark) const;
  void FlipToBack(const FlipperObstacleUpdatePackage& update, KQCellElementView& flipper, const Mark& mark);
  void FlipToFront(const FlipperObstacleUpdatePackage& update, const CellContainerPtr& cell,
                   KQCellElementView& flipper, const Mark& mark);
};
