#pragma once

#include <memory>

#include "level/match3/cascade/CascadeExtension.h"

/// The cascade that this game plays: every empty cell searches for a piece that can come to it, straight
/// first, then diagonally, and over the gaps that the board's edges open. In one tick a piece moves once.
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

  /// Keeps its storage between runs.
  std::unique_ptr<Search> _search;
};
