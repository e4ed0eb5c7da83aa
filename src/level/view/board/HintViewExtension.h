#pragma once

#include "level/view/board/BoardView.h"

/// Shows a possible move when the player hesitates. How it looks is up to the game.
class HintViewExtension : public BoardViewExtension {
 public:
  using Cells = std::vector<CellContainerPtr>;

  HintViewExtension();
  void DoUpdateCycle() override;
  void Clean() override;
  virtual void ShowHintAnimation(const Cells& cells) = 0;
  virtual void HideHintAnimation(const Cells& cells) = 0;
  /// In seconds, after the player could have moved.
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

/// The two pieces of the move nudge each other, again and again.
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
  /// A piece on its way to the other one, or back.
  struct Nudge {
    ElementContainerPtr Container;
    Handle<CellElementView> View;
    AnimationGroupPtr Animations;
    /// Of its picture at rest.
    Vec3 Scale;
  };

  void AnimateElements();
  /// Without animations when one of them isn't shown.
  Nudge MakeNudge(const ElementContainerPtr& container, const ElementContainerPtr& towards) const;

  std::vector<Nudge> _nudges;
  bool _blockAnimations = false;
  bool _hintEnable = true;
};
