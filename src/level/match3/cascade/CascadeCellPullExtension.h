#pragma once

#include <memory>

#include "level/match3/cascade/CascadeExtension.h"

/// A cascade in which every cell that is empty and not blocked searches for a piece that can reach it: first
/// straight, then diagonally, and across the gaps of the board's edge rules. A piece moves at most once per
/// tick.
class CascadeCellPullExtension : public MovementExtension {
 public:
  KIND(CascadeCellPullExtension, MovementExtension)
  CascadeCellPullExtension();
  ~CascadeCellPullExtension() override;
  std::shared_ptr<Results> DoSteps() override;

  bool DoesFallThroughHoles = true;

 private:
  struct PullBroadcaster;
  class Search;

  /// Kept between runs to reuse its memory.
  std::unique_ptr<Search> _search;
};
