#pragma once

#include "level/view/board/BoardView.h"
#include "level/view/vfx/VFXInput.h"

struct LineEffect;
class BoosterLaunchPackage;
class BurstClearObstacleLaunchUpdate;
class CellHitByEffectUpdate;
class DoubleBurstEffectPackage;
class HudView;
class KQCellElementView;
class LineClearEffectPackage;
class MatchFormElementUpdatePackage;
class PowerLaunchPackage;
class RandomLineClearPopEffectPackage;
class SplatEffectPackage;
class TransformedMoves;

/// Shows boosters, the formation, combination and launch of powerups, and remaining moves that turn into
/// powerups. The effects themselves are in the effects catalogue, under the keys requested here.
class PowerupViewExtension : public BoardViewExtension {
 public:
  using Containers = std::vector<ElementContainerPtr>;

  PowerupViewExtension();

  /// Merges lines that start at the same cell and run along the same axis. Returns rows first, then columns.
  static std::vector<DoubleLineEffect> GetUniqueLines(const std::vector<LineEffect>& effects);
  /// Key of the effect on each cell that the powerup, or the combination of two, hits. Empty if there is
  /// none.
  static std::string GetCellHitEffect(const CellElement* primary, const CellElement* secondary);

  /// Returns the level's HUD, or null. Remaining moves fly from its counter to the board.
  std::function<HudView*()> Hud;

 private:
  struct Launch;
  void DoPowerupFormation(const MatchFormElementUpdatePackage& package, const WatcherPtr& watcher);
  /// Each piece gives the watcher a mark when it arrives.
  void DoPullElementsIntoLocationAnimation(const Containers& elements, const CellContainerPtr& target,
                                           const WatcherPtr& watcher, bool shouldCleanUpElements,
                                           std::function<void()> onCompletion);
  AnimationGroupPtr MakePullElementAnimationGroup(const CellContainerPtr& current,
                                                  const CellContainerPtr& target,
                                                  bool isAtCriticalPoint) const;
  void DoLaunch(const WatcherPtr& watcher, const PackageHandlers::Mark& mark);
  void StartComboFormVFX(Launch combo);
  static bool IsSecondaryInChargeOfVFX(const CellElement& primary, const CellElement& secondary);
  void DoPowerupVFX(Launch launch);
  void ClearLines(const Launch& launch, const LineClearEffectPackage& lines);
  void Burst(const Launch& launch, const DoubleBurstEffectPackage& burst);
  void Strike(const Launch& launch);
  void Splash(const Launch& launch, const SplatEffectPackage& splat);
  void AnimatePowerup(const ElementContainerPtr& container, bool useNormalActivate, bool isSilent,
                      bool shouldReturnElementView = true);
  void AnimateReformingActivation(const ElementContainerPtr& container, bool useNormalActivate);

  // Effects
  void PlayVfx(const char* name, VFXInputPtr input, const WatcherPtr& watcher);
  Vec3 WorldPlace(std::optional<CellPosition> position) const;
  /// Centre of an element whose lower left cell is at this position.
  Vec3 MiddleOf(const CellElement* element, std::optional<CellPosition> position) const;
  void DoLineMissicleVfx(const char* name, const LineClearEffectPackage& package,
                         const CellElementPtr& powerup, const WatcherPtr& watcher);
  void DoLineBombVfx(const LineClearEffectPackage& package, const CellElementPtr& powerup,
                     const WatcherPtr& watcher);
  void DoBurstVfx(const DoubleBurstEffectPackage& package, const CellElementPtr& primary,
                  const WatcherPtr& watcher);
  void DoPopVfx(const RandomLineClearPopEffectPackage& package, const WatcherPtr& watcher);
  void DoSplatVfx(const char* name, const std::string& color, const PowerLaunchPackage& package,
                  const WatcherPtr& watcher);
  void DoLighteningEffect(const char* name, const std::string& color, const Launch& launch);
  void DoCellHitEffect(const CellHitByEffectUpdate& update, const WatcherPtr& watcher);
  void DoRootBeerVfx(const BurstClearObstacleLaunchUpdate& burst, const WatcherPtr& watcher);
  void DoBoost(const BoosterLaunchPackage& package, const WatcherPtr& watcher);
  void DoLineBoosterVfx(CellPosition start, bool isRow, const WatcherPtr& watcher);
  void DoTransformMove(const WatcherPtr& watcher);
  Routine DoTransform(std::shared_ptr<TransformedMoves> move, float duration, std::function<void()> mark);
};
