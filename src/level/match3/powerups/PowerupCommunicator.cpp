/*
 * Turns matches and swapped powerup pairs into what they trigger, using three rule tables that
 * must be filled first. A match looks up its `CreationId` and gets either a new powerup, built by
 * `Creator` and then given its tags, or a new launch effect. A combo looks up a key made from both
 * kinds and gets launch data for the shared effect.
 */
#include "level/match3/powerups/PowerupCommunicator.h"

#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/elements/DirectionalExtension.h"

// The two tables are checked separately, so one id can hold a powerup and a launch effect. An
// object of neither type leaves `isNew` true and is dropped without an error.
void PowerupCommunicator::AddRule(const std::string& id, const std::shared_ptr<RuleObject>& item) {
  bool isNew = true;
  if (As<LaunchEffectItem>(item.get())) {
    isNew = LaunchedEffectsPatternRules.Add(id, std::static_pointer_cast<LaunchEffectItem>(item));
  } else if (As<Powerup>(item.get())) {
    isNew = PowerupPatternRules.Add(id, std::static_pointer_cast<Powerup>(item));
  }
  if (!isNew) throw std::invalid_argument("the pattern has a powerup rule already: " + id);
}

void PowerupCommunicator::AddComboEffect(const Kind& firstPowerup, const Kind& secondPowerup,
                                         std::shared_ptr<ILaunchable> effect) {
  const std::string key = CreateComboEffectsKey(firstPowerup, secondPowerup);
  if (!EffectsForPowerupCombos.Add(key, std::move(effect))) {
    throw std::invalid_argument("the two powerups have an effect already: " + key);
  }
}

std::string PowerupCommunicator::CreateComboEffectsKey(const Kind& firstPowerup, const Kind& secondPowerup) {
  // Sorting the names makes the key independent of the swap direction: kinds named "B" and "A"
  // give "A-B" both ways.
  const auto [first, second] = std::minmax({firstPowerup.Name(), secondPowerup.Name()});
  return std::string(first) + "-" + std::string(second);
}

// If an id has both rules, the powerup wins and the effect isn't made. Null means that the match
// has no rule.
std::shared_ptr<RuleObject> PowerupCommunicator::CreatePatternEffectResultFromMatch(
    const MatchEvent& match) const {
  if (const auto* example = PowerupPatternRules.Find(match.CreationId)) {
    return CreateNewPowerupFromExample(**example, match.GetOverallMatchableId(), match.CriticalDirection);
  }
  if (const auto* effect = LaunchedEffectsPatternRules.Find(match.CreationId)) return (*effect)->Make();
  return nullptr;
}

std::shared_ptr<Powerup> PowerupCommunicator::CreateNewPowerupFromExample(const Powerup& example,
                                                                          const std::string& matchId,
                                                                          int direction) const {
  // `Creator` must be set before this call. The example only selects what to make and isn't placed
  // on the board itself.
  const CellElementPtr made = Creator->Make(static_cast<const CellElement&>(example));
  // The static cast below checks nothing, so a wrong type has to be stopped here.
  if (!As<Powerup>(made.get())) throw std::logic_error("no powerup is registered as " + example.ElementId);
  auto powerup = std::static_pointer_cast<Powerup>(made);
  // This clears `LaunchOnFormation`, so a caller that wants it must set it on the returned
  // powerup.
  powerup->Reset();
  FinishCreatingPowerup(*powerup, matchId, direction);
  return powerup;
}

void PowerupCommunicator::FinishCreatingPowerup(Powerup& powerup, const std::string& matchId, int direction) {
  const auto* extension = powerup.GetExtension<ParallelDirectionalExtension>();
  // Only -1 is replaced. Without the extension, or with no valid directions to index, -1 goes on
  // to `LoadTags` as it is.
  if (direction == -1 && extension && !extension->ValidDirections().empty()) {
    const std::vector<ParallelDirectionSet>& valid = extension->ValidDirections();
    const int choice = LevelSessionRandomManager::RandNumber(0, static_cast<int>(valid.size()));
    direction = valid[static_cast<size_t>(choice)].H;
  }
  powerup.LoadTags(matchId, direction);
}

LaunchableItemInformation PowerupCommunicator::CreateLaunchInfo(
    std::shared_ptr<ILaunchable> launchable, Cell* location, const std::shared_ptr<BoardEvent>& boardEvent) {
  return {location, boardEvent, std::move(launchable), boardEvent->UniquePackageContainerId};
}

// Both powerups of the combo must be set. The effect comes from the table without `Make`, so all
// launches of this combination share one object and must not rely on state left in it.
std::optional<LaunchableItemInformation> PowerupCommunicator::MakeLaunchableCombo(
    Cell* location, const std::shared_ptr<ComboSwapEvent>& combo) const {
  const auto* effect = EffectsForPowerupCombos.Find(
      CreateComboEffectsKey(combo->ControllingPowerup->GetKind(), combo->SecondaryPowerup->GetKind()));
  if (!effect) return std::nullopt;
  return CreateLaunchInfo(*effect, location, combo);
}

void PowerupCommunicator::SendTempPowerupEvent(const std::shared_ptr<RuleObject>& object,
                                               const LevelSequence& sequence) {
  if (!sequence.Session()) return;
  for (const auto& responder : sequence.Session()->GetExporter().GetAllResponders()) {
    responder->DirectUpdate(object, "", nullptr, nullptr, nullptr);
  }
}
