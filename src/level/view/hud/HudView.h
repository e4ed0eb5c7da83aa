#pragma once

#include "level/view/hud/GeneralHudOverlayExtensionView.h"
#include "level/view/playback/ModuleView.h"

class BoosterUsedUpdate;
class CellContainer;
class KQBoardView;
class KQCellElementView;
class LimitReachedUpdate;
class SessionReadyUpdate;
class SessionSetup;

/// Shows the counters of the running level and the pause button.
class HudView : public ModuleView, public ICanvasUser {
 public:
  HudView();
  static constexpr const char* ClassName = "HudView";

  Handle<GeneralHudOverlayExtensionView> HudExtension;
  std::shared_ptr<const SessionSetup> Setup;
  bool IsAnInstantReplay = false;
  /// For tutorials: the next booster is free.
  bool AllowFakeBoosterUsage = false;
  /// For tutorials: disables the pause button and, unless `AllowFakeBoosterUsage` is set, the boosters.
  bool IsTutorialActive = false;

  /// The level waits until the HUD has its data.
  bool DoesBlockReadyForStart() const override { return true; }
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override;
  void DoUpdateCycle() override;

  /// The board view of the same level. Null until both have been added to the controller.
  KQBoardView* GetActiveBoard() const;
  Vec2 GetRightBorderPosition() const;
  /// Makes the move counter jump to the latest number from now on.
  void LetMovesHudKnowToTurnOffQueue();
  /// Takes one move off the counter. number: index of the move; selects the sound.
  void LetOneMoveLeave(int number);
  /// Flies a detached element view to the cell and returns it to its pool.
  void DeliverPowerupToBoardFromMoveCounter(const std::shared_ptr<CellContainer>& cell,
                                            KQCellElementView& view, Vec3 toBoardPosition, float duration);

 private:
  void Prepare(const SessionReadyUpdate& ready);
  void ShowLimitReached(const LimitReachedUpdate& limit);
  void LaunchBooster(const BoosterUsedUpdate& booster);
  void HideLoading(const WatcherPtr& watcher);

  /// The first turn has begun.
  bool _hasBegun = false;
};
