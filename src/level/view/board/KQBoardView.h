#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/Curve.h"
#include "level/view/board/BoardView.h"
#include "level/view/board/BorderedGrid.h"

class AnimatedDimmer;
class BoardExpansiveAnimationsController;
class BoardShuffleUpdatePackage;
class CascadeViewExtension;
class CellAnimatedHintViewExtension;
class FormElementUpdatePackage;
class HudView;
class ItemDeleteUpdatePackage;
class ItemDeliveryUpdatePackage;
class ObstacleViewExtension;
class PowerupViewExtension;
class SwapInputSelectionUpdate;
class TransformElementUpdatePackage;

/// Base of board views for match-three games: elements are formed, transformed, removed, shuffled or covered.
class MatchThreeBoardView : public BoardView {
 public:
  void AddElementToCell(const ElementContainerPtr& element, const CellContainerPtr& cell,
                        bool silently) override;
  void RemoveElement(const ElementContainerPtr& element) override;

  /// Call it after moving an element to a cell: elements under an overlay are shown as inactive.
  virtual void AdjustInactivityOnCell(const ElementContainerPtr& element, const CellContainerPtr& cell);
  virtual void AddInactivity(const ElementContainerPtr& element, const CellContainerPtr& cell) {}
  virtual void RemoveInactivity(const ElementContainerPtr& element, const CellContainerPtr& cell) {}
  virtual void DoTransformElement(const TransformElementUpdatePackage& package);
  virtual void DoFormation(const FormElementUpdatePackage& package);
  virtual void DoDeleteItem(const ItemDeleteUpdatePackage& package);
  virtual void DoSimpleShuffle(const BoardShuffleUpdatePackage& package);
};

class KQCellCollider : public CellCollider {
 public:
  static constexpr const char* ClassName = "KQCellCollider";
};

/// Parent of the ground below the pieces.
class GridContainerView : public Component {
 public:
  static constexpr const char* ClassName = "GridContainerView";
  void Describe(Fields& fields) override;
  void Hop();

  Handle<Animator> Animate;
};

/// The board view of this game.
class KQBoardView : public MatchThreeBoardView {
 public:
  static constexpr const char* ClassName = "KQBoardView";
  KQBoardView();
  void Describe(Fields& fields) override;

  bool DoesBlockReadyForStart() const override { return true; }
  void DoAwakeSetup() override;
  float GetCellSizeMultiplier() const override;
  void PopulateCellViewBackground(const BoardCreationUpdatePackage& package) override;
  void MakeElements(const CellProfile& cell, const CellContainerPtr& container) override;
  void AddInactivity(const ElementContainerPtr& element, const CellContainerPtr& cell) override;
  void RemoveInactivity(const ElementContainerPtr& element, const CellContainerPtr& cell) override;

  BoardExpansiveAnimationsController* GetBoardExpansiveAnimationsController() const {
    return BoardExpansiveAnimations;
  }
  /// Null until the HUD has been added to the controller.
  HudView* GetActiveHud() const;
  AnimatedDimmer* GetBoardDimmer() const;
  /// Disables the hints, or enables them again if isActive is false.
  void DisableHints(bool isActive);

  // Set by the template.
  SquareBorderedGridCreationSetup Setup;
  Handle<GridContainerView> GridContainer;
  /// World units per layout unit, before the adjustment to the screen's aspect ratio.
  float CellSizeMultiplier = 0.5f;
  Curve CascadeCurve;
  float CascadeTickSpeed = 0.06f;
  std::shared_ptr<ObjectTemplate> PrefabCellCollider;
  Handle<EngineObject> ColliderContainer;
  /// Template for the counters of cannons.
  std::shared_ptr<ObjectTemplate> PrefabTextObject;

  BoardExpansiveAnimationsController* BoardExpansiveAnimations = nullptr;
  CascadeViewExtension* CascadeAnimation = nullptr;
  PowerupViewExtension* PowerupAnimation = nullptr;
  /// Set by stages that remove or replace delivered pieces themselves. Otherwise the board view does it.
  bool IsAStageCollecting = false;
  /// Number of matches in the current turn. Selects the match sound.
  int MatchCounter = 0;

 private:
  void StartSelectionOrReleaseAnimation(const SwapInputSelectionUpdate& package);
  void SpecialDestructionDetermination(const WatcherPtr& watcher, const ElementContainerPtr& element);
  void DoDelivery(const ItemDeliveryUpdatePackage& delivery, const WatcherPtr& watcher);
  void DoDelete(const ItemDeleteUpdatePackage& deletion, const WatcherPtr& watcher,
                const std::function<void()>& mark);

  CellAnimatedHintViewExtension* _hints = nullptr;
};
