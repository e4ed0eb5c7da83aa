#pragma once

#include <algorithm>
#include <deque>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"
#include "engine/widgets/Label.h"

/// The moves that are left. Flips to each new count, one after the other; few moves show in a style of their
/// own.
class MovesHudView : public Component {
 public:
  static constexpr const char* ClassName = "MovesHudView";
  static constexpr int LowMoves = 5;

  Handle<Animator> Animate;
  Handle<::Label> Label;
  /// The word under the number, in its form for that number.
  Handle<::Label> Caption;
  std::shared_ptr<Font> LowMovesFont;
  Color LowMovesColor{1, 0, 0, 1};

  void Describe(Fields& fields) override;
  void UpdateMoves(int moves);
  /// Counts five up, one by one. The total is only a goal: the next count that comes puts it right.
  void ShowPlusBooster(int moves);
  /// Before the level says so.
  void TakeOne() { UpdateMoves(std::max(0, _nextMoveCount - 1)); }
  /// From now on only the latest count matters.
  void TurnOffMovesUpdateQueue() { _queueIsActive = false; }

 protected:
  void OnFirstFrame() override;
  void OnEnable() override;

 private:
  void Play(int state);
  void UpdateVisual(int count);
  void ShowCount(int count);
  void CheckMovesUpdateQueue();
  void PlayAddMovesAudio(int count);
  void HandleStateExit(int state);

  bool _isInitialMoveSetup = true;
  bool _isAnimating = false;
  int _nextMoveCount = 0, _visibleMoveCount = 0;
  std::shared_ptr<Font> _normalFont;
  Color _normalColor;
  int _loopCount = 0;
  std::deque<int> _movesUpdateQueue;
  bool _queueIsActive = true;
  Subscription _exits;
};
