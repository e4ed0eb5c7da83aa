#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/core/OrderedMap.h"
#include "level/engine/board/IElementCreator.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/Powerup.h"

/// Defines which match creates which powerup or effect, and the effects of two combined powerups. Filled
/// before the level is loaded.
class PowerupCommunicator : public LevelCommunicator {
 public:
  KIND(PowerupCommunicator, LevelCommunicator)
  /// Event: an effect turned an element into a powerup. Not sent for powerups formed by a match.
  class FormationEvent : public RuleObject {
   public:
    KIND_NAMED(FormationEvent, RuleObject, "PowerupCommunicator.FormationEvent")
    CellElementPtr Element;
  };

  std::shared_ptr<LevelCommunicator> Make() const override { return std::make_shared<PowerupCommunicator>(); }

  /// Accepts powerups and launch effects, ignores other objects. Throws if the shape already has a rule of
  /// the same type.
  void AddRule(const std::string& id, const std::shared_ptr<RuleObject>& item);
  /// Throws if this combination already has an effect.
  void AddComboEffect(const Kind& firstPowerup, const Kind& secondPowerup,
                      std::shared_ptr<ILaunchable> effect);
  /// The order of the arguments doesn't matter.
  static std::string CreateComboEffectsKey(const Kind& firstPowerup, const Kind& secondPowerup);
  bool DoesHavePowerupForMatchType(const std::string& id) const {
    return PowerupPatternRules.Contains(id) || LaunchedEffectsPatternRules.Contains(id);
  }

  /// Returns a new `Powerup`, a new `LaunchEffectItem` or null.
  std::shared_ptr<RuleObject> CreatePatternEffectResultFromMatch(const MatchEvent& match) const;
  std::shared_ptr<Powerup> CreateNewPowerupFromExample(const Powerup& example, const std::string& matchId,
                                                       int direction) const;
  template <class T>
  std::shared_ptr<T> CreateNewPowerup(const std::string& matchId, int direction) const {
    std::shared_ptr<T> powerup = Creator->Make<T>();
    if (powerup) FinishCreatingPowerup(*powerup, matchId, direction);
    return powerup;
  }
  /// direction -1 selects a random valid direction.
  static void FinishCreatingPowerup(Powerup& powerup, const std::string& matchId, int direction);

  static LaunchableItemInformation CreateLaunchInfo(std::shared_ptr<ILaunchable> launchable, Cell* location,
                                                    const std::shared_ptr<BoardEvent>& boardEvent);
  /// Empty if the combination has no effect.
  std::optional<LaunchableItemInformation> MakeLaunchableCombo(
      Cell* location, const std::shared_ptr<ComboSwapEvent>& combo) const;
  /// Notifies the responders directly, without a package.
  static void SendTempPowerupEvent(const std::shared_ptr<RuleObject>& object, const LevelSequence& sequence);

  OrderedMap<std::string, std::shared_ptr<Powerup>> PowerupPatternRules;
  OrderedMap<std::string, std::shared_ptr<LaunchEffectItem>> LaunchedEffectsPatternRules;
  OrderedMap<std::string, std::shared_ptr<ILaunchable>> EffectsForPowerupCombos;
  /// The session's board.
  IElementCreator* Creator = nullptr;
};
