#pragma once

#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/view/board/BoardView.h"

class KQCellElementView;
struct ElementShufflePackage;

/// Sweeps animations over the whole board, group of cells after group of cells: the entrance of the pieces
/// and the shuffle. The board view calls it; it takes no packages itself.
class BoardExpansiveAnimationsController : public BoardViewExtension {
 public:
  using Groups = std::vector<std::vector<CellPosition>>;
  using ShufflePtr = std::shared_ptr<const BoardShuffleUpdatePackage>;
  using ViewGroups = std::vector<std::vector<Handle<KQCellElementView>>>;

  void Initialize() override;

  /// Fixes the pieces of the entrance, once the board stands.
  void StartCreationAnimation(const WatcherPtr& watcher);
  /// Gives the watcher its mark at the end of the wave; false when there is no board yet.
  bool StartWaveAnimation(const WatcherPtr& watcher);
  /// Adds the marks that it will give; the caller gives its own.
  void StartShuffleAnimation(ShufflePtr shuffle, const WatcherPtr& watcher);
  /// The same for a shuffle that no package of its own tells.
  void StartForcedShuffleAnimation(std::vector<ElementShufflePackage> newPositions,
                                   const WatcherPtr& watcher);

 private:
  using Positions = std::vector<CellPosition>;
  Groups SetupAnimationGroups(CellPosition start,
                              const std::function<std::vector<Cell*>(const Cell& cell)>& findNeighbors) const;
  ViewGroups BuildAnimationViewsList(const Groups& groups,
                                     const Positions* optionalIncludeList = nullptr) const;
  Routine DoWaveAnimation(ViewGroups views, WatcherPtr watcher);
  Routine DoShuffleAnimation(ViewGroups views, WatcherPtr watcher, ShufflePtr shuffle);
  Routine DoShuffleSwap(WatcherPtr watcher, ShufflePtr shuffle);

  Groups _wavePositionsByAnimationGroup;
  Groups _shufflePositionsByAnimationGroup;
  std::optional<ViewGroups> _waveElements;
};
