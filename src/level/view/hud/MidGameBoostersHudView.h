#pragma once

#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/view/hud/IBoosterAttentionEffectsController.h"
#include "level/view/hud/MidGameBoosterView.h"

/// Buttons of the boosters for the running level. They shine one after the other when few moves are left.
class MidGameBoostersHudView : public Component, public IBoosterAttentionEffectsController {
 public:
  static constexpr const char* ClassName = "MidGameBoostersHudView";
  using BoosterViews = OrderedMap<std::string, Handle<MidGameBoosterView>>;

  /// Inactive template of the buttons.
  Handle<MidGameBoosterView> ExampleMidGameBooster;
  /// Hidden while all boosters are locked.
  Handle<EngineObject> BoosterContainer;
  /// Optional. Asks the player to tap a piece while a booster is selected.
  Handle<EngineObject> TapHint;
  /// Seconds between the effects of two buttons.
  float BoosterInGameAttentionDelayBetweenBoosters = 0.06f;

  void Describe(Fields& fields) override;
  /// Creates the buttons for the currently selected level.
  void Initialize();
  const BoosterViews& GetBoosterViewsByID() const { return _boosters; }
  /// Fades the buttons when no moves are left, because boosters can only be used before the last move.
  void ShowMovesLeft(int moves);

  /// Called when the level has selected or deselected a booster.
  void DidSuccessfullySelectBooster(bool isSelected, const std::string& boosterId);
  /// isCharged is false for boosters lent by a tutorial.
  void DidSuccessfullyUseBooster(const std::string& boosterId, bool isCharged);

  void DeselectAll() override;
  void ClearSends() override;
  void EnableBoosterAttentionEffects() override;
  void StartAllBoosterAttentionEffectsForLevel() override;
  void StopAllBoosterAttentionEffectsForLevel() override;
  void StopBoosterAttentionEffects();

 protected:
  void OnFrame() override;

 private:
  void AddMidGameBooster(const std::string& id, bool isLocked, std::shared_ptr<Sprite> icon);
  bool IsAny(bool (*test)(const MidGameBoosterView&)) const;
  void StartBoosterAttentionEffects();
  Routine Shine();

  BoosterViews _boosters;
  bool _boosterAttentionEffectsAreEnabled = false;
  RunningRoutine _shine;
};
