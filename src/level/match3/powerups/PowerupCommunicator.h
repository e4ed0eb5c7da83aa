#pragma once

#include <memory>
#include <optional>
#include <string>

#include "framework/core/OrderedMap.h"
#include "level/engine/board/IElementCreator.h"
#include "level/engine/session/LevelCommunicator.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/Powerup.h"

/// Knows which match makes which powerup or effect, and what two powerups do together. Filled while the
/// session is built.
class PowerupCommunicator : public LevelCommunicator {
 public:
  KIND(PowerupCommunicator, LevelCommunicator)
  /// News for responders: an element became a powerup without being formed.
  class FormationEvent : public RuleObject {
   public:
    KIND_NAMED(FormationEvent, RuleObject, "PowerupCommunicator.FormationEvent")
    CellElementPtr Element;
  };

  std::shared_ptr<LevelCommunicator> Make() const override { return std::make_shared<PowerupCommunicator>(); }

  /// Takes powerups and launch effects, ignores anything else. A second rule for one shape is an error.
  void AddRule(const std::string& id, const std::shared_ptr<RuleObject>& item);
  /// A second effect for the same two kinds is an error.
  void AddComboEffect(const Kind& firstPowerup, const Kind& secondPowerup,
                      std::shared_ptr<ILaunchable> effect);
  /// Doesn't depend on the order of the two.
  static std::string CreateComboEffectsKey(const Kind& firstPowerup, const Kind& secondPowerup);
  bool DoesHavePowerupForMatchType(const std::string& id) const {
    return PowerupPatternRules.Contains(id) || LaunchedEffectsPatternRules.Contains(id);
  }

  /// A new `Powerup`, a new `LaunchEffectItem` or none.
  std::shared_ptr<RuleObject> CreatePatternEffectResultFromMatch(const MatchEvent& match) const;
  std::shared_ptr<Powerup> CreateNewPowerupFromExample(const Powerup& example, const std::string& matchId,
                                                       int direction) const;
  template <class T>
  std::shared_ptr<T> CreateNewPowerup(const std::string& matchId, int direction) const {
    std::shared_ptr<T> powerup = Creator->Make<T>();
    if (powerup) FinishCreatingPowerup(*powerup, matchId, direction);
    return powerup;
  }
  /// Direction -1 stands for any that the powerup allows.
  static void FinishCreatingPowerup(Powerup& powerup, const std::string& matchId, int direction);

  static LaunchableItemInformation CreateLaunchInfo(std::shared_ptr<ILaunchable> launchable, Cell* location,
                                                    const std::shared_ptr<BoardEvent>& boardEvent);
  /// None when the two have no effect together.
  std::optional<LaunchableItemInformation> MakeLaunchableCombo(
      Cell* location, const std::shared_ptr<ComboSwapEvent>& combo) const;
  /// Tells the responders without a package.
  static void SendTempPowerupEvent(const std::shared_ptr<RuleObject>& object, const LevelSequence& sequence);

  OrderedMap<std::string, std::shared_ptr<Powerup>> PowerupPatternRules;
  OrderedMap<std::string, std::shared_ptr<LaunchEffectItem>> LaunchedEffectsPatternRules;
  OrderedMap<std::string, std::shared_ptr<ILaunchable>> EffectsForPowerupCombos;
  /// The session's board.
  IElementCreator* Creator = nullptr;
};
