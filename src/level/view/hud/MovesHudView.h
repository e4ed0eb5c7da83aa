#pragma once

#include <algorithm>
#include <deque>

#include "engine/animation/Animator.h"
#include "engine/core/Component.h"
#include "engine/widgets/Label.h"

/// Remaining moves. Flips through all queued numbers; low numbers have their own style.
class MovesHudView : public Component {
 public:
  static constexpr const char* ClassName = "MovesHudView";
  static constexpr int LowMoves = 5;

  Handle<Animator> Animate;
  Handle<::Label> Label;
  /// Label below the number, in singular or plural.
  Handle<::Label> Caption;
  std::shared_ptr<Font> LowMovesFont;
  Color LowMovesColor{1, 0, 0, 1};

  void Describe(Fields& fields) override;
  void UpdateMoves(int moves);
  /// Counts up by five, one move at a time. `moves` is the new total.
  void ShowPlusBooster(int moves);
  /// Takes one move off the counter before the level reports it.
  void TakeOne() { UpdateMoves(std::max(0, _nextMoveCount - 1)); }
  /// Skips intermediate numbers from now on.
  void TurnOffMovesUpdateQueue();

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
