#pragma once

#include "level/view/board/BoardView.h"

/// Suggests a possible move if the player hasn't made one for a while. Subclasses define the hint's
/// appearance.
class HintViewExtension : public BoardViewExtension {
 public:
  using Cells = std::vector<CellContainerPtr>;

  HintViewExtension();
  void DoUpdateCycle() override;
  void Clean() override;
  virtual void ShowHintAnimation(const Cells& cells) = 0;
  virtual void HideHintAnimation(const Cells& cells) = 0;
  /// Seconds from the start of the hint timer until the hint appears.
  virtual float HintWaitTime() const = 0;

  void SetUpPlayerHint(const std::vector<CellPosition>& cells);
  void StartPlayerHintTimer();
  void HidePlayerHint();

 private:
  void ShowPlayerHint();
  Cells CellsAt(const std::vector<CellPosition>& positions) const;

  bool _hintTimerIsRunning = false;
  double _startHintTime = 0;
  std::vector<CellPosition> _nextHint;
  std::vector<CellPosition> _activeHintCells;
};

/// The two pieces of the suggested move nudge each other repeatedly.
class CellAnimatedHintViewExtension : public HintViewExtension {
 public:
  void DoUpdate(const WatcherPtr& watcher) override;
  void ShowHintAnimation(const Cells& cells) override;
  void HideHintAnimation(const Cells&) override;
  float HintWaitTime() const override { return 7; }
  void DisableHint();
  void EnableHint() { _hintEnable = true; }

  ElementAnimatorViewExtension* Animator = nullptr;
  std::vector<ElementContainerPtr> ElementCtns;

 private:
  /// State of one piece that moves towards the other one and back.
  struct Nudge {
    ElementContainerPtr Container;
    Handle<CellElementView> View;
    AnimationGroupPtr Animations;
    /// Original scale of the piece's renderer.
    Vec3 Scale;
  };

  void AnimateElements();
  /// Returns an empty nudge if the piece can't be animated.
  Nudge MakeNudge(const ElementContainerPtr& container, const ElementContainerPtr& towards) const;

  std::vector<Nudge> _nudges;
  bool _blockAnimations = false;
  bool _hintEnable = true;
};
