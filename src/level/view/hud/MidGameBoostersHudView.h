#pragma once

#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/view/hud/IBoosterAttentionEffectsController.h"
#include "level/view/hud/MidGameBoosterView.h"

/// The boosters that can be used on the board. They shine one after the other when few moves are left.
class MidGameBoostersHudView : public Component, public IBoosterAttentionEffectsController {
 public:
  static constexpr const char* ClassName = "MidGameBoostersHudView";
  using BoosterViews = OrderedMap<std::string, Handle<MidGameBoosterView>>;

  /// An inactive button, which the others are copies of.
  Handle<MidGameBoosterView> ExampleMidGameBooster;
  /// Hidden as long as all of them are locked.
  Handle<EngineObject> BoosterContainer;
  /// Optional: asks for a piece while a booster is chosen.
  Handle<EngineObject> TapHint;
  /// Seconds between the shines of two buttons.
  float BoosterInGameAttentionDelayBetweenBoosters = 0.06f;

  void Describe(Fields& fields) override;
  /// For the level that is selected.
  void Initialize();
  const BoosterViews& GetBoosterViewsByID() const { return _boosters; }

  /// The level's answers.
  void DidSuccessfullySelectBooster(bool isSelected, const std::string& boosterId);
  /// Without the charge it was a tutorial's.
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
