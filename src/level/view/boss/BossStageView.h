#pragma once

#include "level/view/boss/BossCharacterView.h"
#include "level/view/stage/DeliverItemToStageExtension.h"
#include "level/view/stage/KQStageView.h"

class Boss;
class BossHudStageWindowExtension;
class BossStunUpdatePackage;
class BossTellUpdatePackage;

/// The stage of a boss level: pieces fly at the boss, and it attacks the board.
class BossStageView : public KQStageView {
 public:
  static constexpr const char* ClassName = "BossStageView";
  using Animation = CharacterAnimationOptions;
  using State = CharacterStateOptions;

  BossStageView();
  void Describe(Fields& fields) override;
  bool DoesBlockReadyForStart() const override { return true; }
  void AddedToController(LevelViewController& controller) override;
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override;
  bool DoesViewRespondToPackage(const BaseUpdatePackage& package) const override;
  bool DoUpdateOnView(const WatcherPtr& watcher) override;
  void IsUnderOrEqualToLowMoves(int moves) override;
  void AnimateLimitReached() override;
  void AnimateCharactersLoss() override;
  void AnimateCharacterContinue() override;

  Handle<BossCharacterView> BossView;
  Handle<BossHudStageWindowExtension> BossHud;

 private:
  void HandleStageCreationUpdate(const Boss* boss);
  void HandleHealth(int health);
  void HandleStun(const BossStunUpdatePackage& package);
  void HandleTell(const BossTellUpdatePackage& package);
  void AnimateBossStunIfNeeded();
  void DoDeliveryAnimation(const std::shared_ptr<CellElement>& element, CellElementView* piece);
  void AnimateBossGettingHit(const std::shared_ptr<CellElement>& element);
  void AnimatePlayerWin(const std::function<void()>& end);
  /// Delays the end of the level until the returned function is called or destroyed.
  std::function<void()> BlockSessionEnd();

  std::unique_ptr<DeliverItemToStageExtension> _delivery;
  bool _hasAnimatedWin = false;
  /// A stun is pending: it is shown when the slow health bar has stopped.
  bool _shouldAnimateBossStun = false;
};
