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

/// Shows the running level's counters, and offers the pause.
class HudView : public ModuleView, public ICanvasUser {
 public:
  HudView();
  static constexpr const char* ClassName = "HudView";

  Handle<GeneralHudOverlayExtensionView> HudExtension;
  std::shared_ptr<const SessionSetup> Setup;
  bool IsAnInstantReplay = false;
  /// A tutorial has the boosters: the next use costs nothing.
  bool AllowFakeBoosterUsage = false;
  /// A tutorial allows no pause.
  bool IsTutorialActive = false;

  /// The level starts once the HUD knows what is played.
  bool DoesBlockReadyForStart() const override { return true; }
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override;
  void DoUpdateCycle() override;

  /// The board beside which this HUD stands; null before both are in the level's controller.
  KQBoardView* GetActiveBoard() const;
  Vec2 GetRightBorderPosition() const;
  /// From now on only the latest count of moves matters.
  void LetMovesHudKnowToTurnOffQueue();
  /// The counter loses one, with a note that rises from one to the next.
  void LetOneMoveLeave(int number);
  /// The view, which belongs to no element, flies there and goes back to its pool.
  void DeliverPowerupToBoardFromMoveCounter(const std::shared_ptr<CellContainer>& cell,
                                            KQCellElementView& view, Vec3 toBoardPosition, float duration);

 private:
  void Prepare(const SessionReadyUpdate& ready);
  void ShowLimitReached(const LimitReachedUpdate& limit);
  void LaunchBooster(const BoosterUsedUpdate& booster);
  void HideLoading(const WatcherPtr& watcher);

  /// The player has had a turn.
  bool _hasBegun = false;
};
