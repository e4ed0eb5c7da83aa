/*
 * Turns mission objectives into progress. For level objectives, CreateLevelObjectiveTracker builds
 * a tracker from the objective's settings; during a level the tracker looks at events or packages
 * and raises TrackedProgress, which lives in the shared base class. Whether a win is required is
 * passed to that base and not checked here. The objectives about world stars and the social
 * connection keep no count and work out their state from other services when asked. The remaining
 * ones judge a single event or reward and leave the adding up to their caller.
 */
#include "guidance/missions/Objectives.h"

#include "context/KQConstants.h"
#include "framework/core/Services.h"
#include "framework/values/ListUtils.h"
#include "guidance/missions/Prerequisites.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/board/ElementClear.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/match3/stages/CustomerUpdatePackage.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"

namespace {

// The sets are built from the keys once, in the constructor, so an event costs only lookups.
// Without keys nothing is counted.
class BreakElementsMissionLevelObjectiveTracker : public MissionLevelObjectiveTracker {
 public:
  BreakElementsMissionLevelObjectiveTracker(const ObjectiveSourceData& source, bool requiresWin,
                                            const std::vector<std::string>& keys)
      : MissionLevelObjectiveTracker(source, requiresWin) {
    for (const std::string& key : keys) _elementSets.push_back(ElementSet::MakeFromKey(key));
  }
  void TrackEvent(const RuleObject& event, LevelCommunicationAccessor*) override {
    const auto* clear = As<ElementClear>(&event);
    if (!clear || !clear->PreviousCellElement) return;
    // One clear adds at most 1, even if its piece belongs to several sets, because any_of stops at
    // the first hit.
    const bool isCounted = std::any_of(_elementSets.begin(), _elementSets.end(), [&](const ElementSet& set) {
      return set.ContainsElement(*clear->PreviousCellElement);
    });
    if (isCounted) ++TrackedProgress;
  }

 private:
  std::vector<ElementSet> _elementSets;
};

class FormPowerupsMissionLevelObjectiveTracker : public MissionLevelObjectiveTracker {
 public:
  FormPowerupsMissionLevelObjectiveTracker(const ObjectiveSourceData& source, bool requiresWin,
                                           const std::string& key)
      : MissionLevelObjectiveTracker(source, requiresWin), _elementSet(ElementSet::MakeFromKey(key)) {}
  void TrackEvent(const RuleObject& event, LevelCommunicationAccessor*) override {
    // Two event types can carry a formed piece. The pointer is borrowed from the event and used
    // only within this call. It stays null for other events and for formations without an element.
    const CellElement* formed = nullptr;
    if (const auto* match = As<MatchElementFormation>(&event)) formed = match->Element.get();
    if (const auto* powerup = As<PowerupCommunicator::FormationEvent>(&event))
      formed = powerup->Element.get();
    if (formed && _elementSet.ContainsElement(*formed)) ++TrackedProgress;
  }

 private:
  ElementSet _elementSet;
};

class FormCombosMissionLevelObjectiveTracker : public MissionLevelObjectiveTracker {
 public:
  FormCombosMissionLevelObjectiveTracker(const ObjectiveSourceData& source, bool requiresWin,
                                         const std::string& key1, const std::string& key2)
      : MissionLevelObjectiveTracker(source, requiresWin),
        _elementSet1(ElementSet::MakeFromKey(key1)),
        _elementSet2(ElementSet::MakeFromKey(key2)) {}
  void TrackEvent(const RuleObject& event, LevelCommunicationAccessor*) override {
    const auto* combo = As<ComboSwapEvent>(&event);
    if (!combo || !combo->ControllingPowerup || !combo->SecondaryPowerup) return;
    const CellElement &one = *combo->ControllingPowerup, &other = *combo->SecondaryPowerup;
    // Either powerup may come from either set, so both pairings are tried. They are joined in one
    // condition so that a swap that fits both ways, as when the sets overlap, adds 1 and not 2.
    if ((_elementSet1.ContainsElement(one) && _elementSet2.ContainsElement(other)) ||
        (_elementSet1.ContainsElement(other) && _elementSet2.ContainsElement(one))) {
      ++TrackedProgress;
    }
  }

 private:
  ElementSet _elementSet1, _elementSet2;
};

class ServeCustomerMissionLevelObjectiveTracker : public MissionLevelObjectiveTracker {
 public:
  ServeCustomerMissionLevelObjectiveTracker(const ObjectiveSourceData& source, bool requiresWin,
                                            std::vector<std::string> customers)
      : MissionLevelObjectiveTracker(source, requiresWin), _customers(std::move(customers)) {}
  void TrackPackage(const BaseUpdatePackage& package, LevelCommunicationAccessor&) override {
    const auto* leaving = As<CustomerLeaveUpdatePackage>(&package);
    if (!leaving || !leaving->Customer) return;
    // Names are compared in full, not by the short form that DescriptionDetail makes. An empty
    // list counts nobody.
    if (ListUtils::Contains(_customers, "") || ListUtils::Contains(_customers, leaving->Customer->Name)) {
      ++TrackedProgress;
    }
  }

 private:
  const std::vector<std::string> _customers;
};

// Keeps the moves left from the last accepted move update and turns them into 0 or 1. The base is
// always told that a win is required.
class FinishLevelWithMovesObjectiveTracker : public MissionLevelObjectiveTracker {
 public:
  FinishLevelWithMovesObjectiveTracker(const ObjectiveSourceData& source, int reqMovesLeft)
      : MissionLevelObjectiveTracker(source, true), _reqMovesLeft(reqMovesLeft) {}
  void TrackPackage(const BaseUpdatePackage& package, LevelCommunicationAccessor& communication) override {
    const auto* score = communication.GetCommunicator<ScoreCommunicator>();
    const auto* moves = communication.GetCommunicator<MoveLimitCommunicator>();
    // Updates are skipped once the goals are completed, which freezes the count, so moves that
    // disappear afterwards can't lower it. With 5 required, updates showing 7 and 6 before the
    // goals are met give 1, even if a later one shows 0.
    if (!As<MoveUpdate>(&package) || !score || score->HaveGoalsBeenCompleted()) return;
    if (moves && moves->GetMoveModule()) _lastSeenMovesLeft = moves->GetMoves();
  }
  void TrackEndOfGame(LevelCommunicationAccessor&) override {
    // Assigned, not added, so the result stays 0 or 1 however often this runs. Before that,
    // TrackedProgress isn't touched and only the method below gives the current state.
    TrackedProgress = GetImmediateTrackedProgressForSummaryUpdate();
  }
  int GetImmediateTrackedProgressForSummaryUpdate() const override {
    // If no update was accepted, the count is still 0, which meets only a requirement of 0 or
    // less.
    return _lastSeenMovesLeft >= _reqMovesLeft ? 1 : 0;
  }

 private:
  const int _reqMovesLeft;
  int _lastSeenMovesLeft = 0;
};

/// Returns, for example, "tile_match_RED" for "element_cell_tile!match_RED". If a key has several
/// alternatives, the last one is used.
std::string NameOfSets(std::vector<std::string> keys) {
  // Sorting makes the name independent of the order of the keys, so swapping the two sets of a
  // combo gives the same name. The full keys are sorted, before alternatives and prefixes are cut
  // off.
  std::sort(keys.begin(), keys.end());
  std::string name;
  for (std::string key : keys) {
    // Without a ';', rfind returns npos and adding 1 wraps to 0, so nothing is erased. For
    // "a;element_cell_b!c" this leaves "element_cell_b!c", and the steps below make "b_c" of it.
    key.erase(0, key.rfind(';') + 1);
    constexpr std::string_view prefix = "element_cell_";
    if (key.starts_with(prefix)) key.erase(0, prefix.size());
    name += (name.empty() ? "" : "_") + key;
  }
  std::replace(name.begin(), name.end(), '!', '_');
  return name;
}

}  // namespace

MissionTrackerPtr BreakElementsObjective::CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                                      bool requiresWin) const {
  return std::make_shared<BreakElementsMissionLevelObjectiveTracker>(source, requiresWin, ElementSets);
}

std::string BreakElementsObjective::DescriptionDetail() const {
  return NameOfSets(ElementSets);
}

void BreakElementsObjective::Describe(Fields& fields) {
  // The base class's fields are passed on only through this call; without it they would be
  // missing. The other Describe methods do the same.
  LevelObjective::Describe(fields);
  fields("ElementSets", ElementSets);
}

MissionTrackerPtr FormPowerupsObjective::CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                                     bool requiresWin) const {
  return std::make_shared<FormPowerupsMissionLevelObjectiveTracker>(source, requiresWin, ElementSetId);
}

std::string FormPowerupsObjective::DescriptionDetail() const {
  return NameOfSets({ElementSetId});
}

void FormPowerupsObjective::Describe(Fields& fields) {
  LevelObjective::Describe(fields);
  fields("ElementSetId", ElementSetId);
}

MissionTrackerPtr FormCombosObjective::CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                                   bool requiresWin) const {
  return std::make_shared<FormCombosMissionLevelObjectiveTracker>(source, requiresWin, ElementSetId,
                                                                  ElementSetId2);
}

std::string FormCombosObjective::DescriptionDetail() const {
  return NameOfSets({ElementSetId, ElementSetId2});
}

void FormCombosObjective::Describe(Fields& fields) {
  LevelObjective::Describe(fields);
  fields("ElementSetId", ElementSetId);
  fields("ElementSetId2", ElementSetId2);
}

MissionTrackerPtr ServeCustomersObjective::CreateLevelObjectiveTracker(const ObjectiveSourceData& source,
                                                                       bool requiresWin) const {
  return std::make_shared<ServeCustomerMissionLevelObjectiveTracker>(source, requiresWin, Customers);
}

std::string ServeCustomersObjective::DescriptionDetail() const {
  // Uses only the first customer, up to the first space: "Chef Bob" becomes "chef". If there is no
  // space, find returns npos and substr keeps the whole name.
  std::string name = Customers.empty() ? "" : Customers.front().substr(0, Customers.front().find(' '));
  // The cast is needed because tolower is undefined for negative values, which a plain char can
  // hold in non-ASCII text.
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return name.empty() ? "customers" : name;
}

void ServeCustomersObjective::Describe(Fields& fields) {
  LevelObjective::Describe(fields);
  fields("Customers", Customers);
}

// The flag is ignored, as the tracker requires a win in any case.
MissionTrackerPtr FinishLevelWithMovesObjective::CreateLevelObjectiveTracker(
    const ObjectiveSourceData& source, bool) const {
  return std::make_shared<FinishLevelWithMovesObjectiveTracker>(source, ReqMovesLeft);
}

void FinishLevelWithMovesObjective::Describe(Fields& fields) {
  LevelObjective::Describe(fields);
  fields("ReqMovesLeft", ReqMovesLeft);
}

CompleteWorldObjective::Stars CompleteWorldObjective::Refresh() const {
  const auto universe = Services::Need<UniverseAccessor>().GetManager().GetUniverse();
  const auto world = universe ? universe->GetWorldByNumber(WorldId) : nullptr;
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetMainSagaMapProgressProfile();
  // world is tested first: it can be set only if universe is, so universe->Id can then be read.
  // The profile belongs to the main map, so worlds of other universes yield zeros.
  if (!world || universe->Id != KQConstants::MAIN_UNIVERSE_KEY || !progress) return {};
  const MainPathStarsInfoForWorld info = progress->GetCompletedStarsFractionInfo(world);
  // The virtual call lets subclasses set the target. With 60 possible stars and ProgressRequired
  // 50, this class needs 60 * 50 / 100 = 30, while StarsInWorldObjective needs 50. The division
  // rounds down.
  return {info.CompletedSoFar, GetStarsRequired(info.TotalPossible)};
}

bool CompleteWorldObjective::IsCompleted(int) const {
  const Stars stars = Refresh();
  // Refresh returns zeros when data is unavailable, and 0 >= 0 would count as completed. Hence at
  // least one star must be earned.
  return stars.Earned > 0 && stars.Earned >= stars.Required;
}

void CompleteWorldObjective::Describe(Fields& fields) {
  Objective::Describe(fields);
  fields("WorldId", WorldId);
}

int AskOrSendLivesObjective::ProgressForSocialEvent(const SocialEvent& event) const {
  const auto& names = EnumNames<SocialEventType>::Names;
  const auto* wanted = std::find(std::begin(names), std::end(names), AskOrSendType);
  // The position in names is compared with the event's type, so the names must be in the order of
  // the enum's values. A name that isn't found skips the test, and every event counts with its
  // amount.
  if (wanted != std::end(names) && wanted != names + static_cast<int>(event.Type)) return 0;
  return event.Amount;
}

void AskOrSendLivesObjective::Describe(Fields& fields) {
  Objective::Describe(fields);
  fields("AskOrSendType", AskOrSendType);
}

bool ConnectToFBObjective::IsCompleted(int) const {
  // Asks for the connection state on each call and stores nothing, so the answer can change back.
  return FBConnectedPrereq().Evaluate();
}

bool CollectAnyRewardObjective::DoesAllowReward(const std::string& rewardId,
                                                const std::string& source) const {
  // A disallowed source outweighs a matching reward. With no sources listed none is barred, but
  // with no rewards listed nothing counts.
  return !ListUtils::Contains(DisallowedSources, source) && ListUtils::Contains(Rewards, rewardId);
}

void CollectAnyRewardObjective::Describe(Fields& fields) {
  Objective::Describe(fields);
  fields("Rewards", Rewards);
  fields("DisallowedSources", DisallowedSources);
}
