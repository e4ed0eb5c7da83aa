#pragma once

#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/view/board/BoardView.h"

class KQCellElementView;
struct ElementShufflePackage;

/// Plays animations that sweep over the whole board, one group of cells after the other: the entrance of the
/// pieces and the shuffle. Accepts no packages.
class BoardExpansiveAnimationsController : public BoardViewExtension {
 public:
  using Groups = std::vector<std::vector<CellPosition>>;
  using ShufflePtr = std::shared_ptr<const BoardShuffleUpdatePackage>;
  using ViewGroups = std::vector<std::vector<Handle<KQCellElementView>>>;

  void Initialize() override;

  /// Selects the pieces for the entrance animation. The board must be complete.
  void StartCreationAnimation(const WatcherPtr& watcher);
  /// Gives the watcher one mark when the wave ends. Without a previous StartCreationAnimation, does so at
  /// once and returns false.
  bool StartWaveAnimation(const WatcherPtr& watcher);
  /// Adds two required marks to the watcher and gives them itself. The caller must still give its own mark.
  void StartShuffleAnimation(ShufflePtr shuffle, const WatcherPtr& watcher);
  /// Like StartShuffleAnimation, for a shuffle that has no package of its own.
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
