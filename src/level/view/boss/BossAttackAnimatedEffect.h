#pragma once

#include "engine/core/Handle.h"
#include "level/rules/boss/BossAttack.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"
#include "level/view/stage/KQCustomerView.h"

class BossCharacterView;
class BossHudStageWindowExtension;
class KQBoardView;

/// A boss attack: plays the boss's animation and shows the hits, which delays the board updates that follow.
/// May be destroyed as soon as `Attack` returns.
class BossAttackAnimatedEffect {
 public:
  BossAttackAnimatedEffect(BossCharacterView& view, KQBoardView& board, BossHudStageWindowExtension* hud,
                           CharacterStateOptions attackState)
      : View(view), Board(board), Hud(hud), AttackState(attackState) {}
  virtual ~BossAttackAnimatedEffect() = default;
  static std::unique_ptr<BossAttackAnimatedEffect> Make(const std::string& attackType,
                                                        BossCharacterView& view, KQBoardView& board,
                                                        BossHudStageWindowExtension* hud);
  void Attack(const BossAttackUpdatePackage& package, const WatcherPtr& watcher);

 protected:
  virtual void ProcessAttack() {}
  /// Overrides must call `RequireMarks(1)` for each `MakeMark`.
  virtual void ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) {}
  static void ShakeBoard(KQBoardView& board);

  BossCharacterView& View;
  KQBoardView& Board;
  BossHudStageWindowExtension* Hud;
  CharacterStateOptions AttackState;
};

/// Claws slam down and shuffle the board.
class BossSlapAnimatedEffect : public BossAttackAnimatedEffect {
 public:
  using BossAttackAnimatedEffect::BossAttackAnimatedEffect;

 protected:
  void ProcessAttack() override;
  void ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) override;
};

/// A claw sweeps pieces off the board to the right.
class BossSwipeAnimatedEffect : public BossAttackAnimatedEffect {
 public:
  using BossAttackAnimatedEffect::BossAttackAnimatedEffect;

 protected:
  void ProcessAttack() override;
  void ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) override;

 private:
  void SweepOff(int elementId, const WatcherPtr& watcher);
};

/// A gun shoots objects into cells.
class BossThrowAnimatedEffect : public BossAttackAnimatedEffect {
 public:
  using BossAttackAnimatedEffect::BossAttackAnimatedEffect;

 protected:
  void ProcessHits(const BossAttackUpdatePackage& package, const WatcherPtr& watcher) override;

 private:
  void Hit(const BossElementReplacement& replacement, const WatcherPtr& watcher);
};
