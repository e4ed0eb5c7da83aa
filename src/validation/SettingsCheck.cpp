/*
 * Checks the settings of the game and of events for values that have no effect, name something
 * unknown or can't be reached by players. Check visits each object in the content and hands it to
 * the rules in SettingsRules, where ForClass lets a rule see only objects of its class. The rules
 * compare references with Ids, which ListIds collects from the settings read by the constructor
 * and from the event itself. Some rules also ask services, such as UniverseAccessor for the map,
 * so these must be running. For an event, Check then looks at what happens after its end and at
 * the game's lists that its own items affect.
 */
#include "validation/SettingsCheck.h"

#include <algorithm>

#include "context/KQConstants.h"
#include "engine/skeleton/SkeletonData.h"
#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Services.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/values/ListUtils.h"
#include "guidance/missions/CategorizedMissionProfiles.h"
#include "guidance/missions/Objectives.h"
#include "guidance/missions/Prerequisites.h"
#include "guidance/story/StoryMissionProfiles.h"
#include "guidance/tutorials/OverlayTutorialExtensions.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/BossModeSessionProfile.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/ReferenceReporter.h"
#include "liveops/events/SagaMapBadgesManager.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/MapSettingsProfile.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterOptions.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/progress/Prerequisite.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/rewards/TimedReward.h"
#include "meta/rewards/VideoAdRewardsModule.h"
#include "presentation/skeletons/SpineAnimationContent.h"
#include "services/social/LocalNotifications.h"
#include "ui/drawer/NavigatorView.h"
#include "ui/tutorials/BoosterInteractionTutorialExtension.h"
#include "ui/tutorials/UiTutorialExtensions.h"
#include "validation/LevelCheck.h"

namespace {

using Ids = SettingsCheck::Ids;
using Triggers = RewardsMysteryBoxTriggerPointsProfile;

/// Optional references are empty. Without valid ids, because their file can't be read, nothing is checked.
void CheckId(const char* kind, const std::string& id, const std::vector<std::string>& valid,
             ReferenceReporter report) {
  if (!id.empty() && !valid.empty() && !ListUtils::Contains(valid, id)) report.Unknown(kind, id, valid);
}

/// Returns the number of levels at the place, 0 if there is no such node.
size_t CountLevels(const NodeLocation& place) {
  // Other checks also use the count to find out whether a node exists, so a missing node must give
  // 0 and not an error.
  const auto node = Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(place);
  return node ? node->GetUniqueIds().size() : 0;
}

bool IsLevel(const std::string& id) {
  try {
    // An id that can't be parsed throws and counts as no level. The index in the node starts at 1:
    // with 3 levels, 1 to 3 pass, while 0 and 4 don't. The comparison with 0 is needed, since 0
    // would pass the second test.
    const LevelLocation level(id);
    return level.LocationIndexInNode > 0 &&
           static_cast<size_t>(level.LocationIndexInNode) <= CountLevels(level.NodeLocation);
  } catch (const std::invalid_argument&) {
    return false;
  }
}

bool IsNode(const std::string& id) {
  try {
    // A node without levels counts as missing too.
    return CountLevels(NodeLocation(id)) > 0;
  } catch (const std::invalid_argument&) {
    return false;
  }
}

void CheckCondition(const LevelTypePrerequisite& condition, const Ids&, ReferenceReporter& report) {
  if (!IsLevel(condition.LevelId))
    report.Fault("the map has no level \"{}\" (valid: main_<world>_<node>_<level>)", condition.LevelId);
}

void CheckItems(const RewardableItemSettingsProfile& items, const Ids& ids, ReferenceReporter& report) {
  auto valid = Services::Need<RewardablesManager>().GetAllPossibleRewardables();
  // The boxes come from ids, so an event may also lock the boxes that it brings along.
  valid.insert(valid.end(), ids.Boxes.begin(), ids.Boxes.end());
  for (const auto& [item, conditions] : items.Prerequisites) {
    ReferenceReporter at = report.At("/Prerequisites/" + item);
    // The ids of timed items aren't compared with the list, but their conditions are still checked
    // below.
    if (!TimedReward::IsTimed(item)) CheckId("item", item, valid, at);
    const auto isLock = [](const auto& condition) {
      return dynamic_cast<const LevelUnlockedPrereq*>(condition.get()) != nullptr;
    };
    // none_of is true for an empty list, so items without conditions have to be left out first:
    // they aren't meant to be locked.
    if (!conditions.empty() && std::ranges::none_of(conditions, isLock))
      at.Fault("the item is never locked, since this needs a LevelUnlockedPrereq");
  }
}

/// Worlds that don't exist yet are allowed.
void CheckRating(const AppRatingProfile& rating, const Ids&, ReferenceReporter& report) {
  for (size_t i = 0; i < rating.Triggers.size(); ++i) {
    const auto [world, level] = rating.Triggers[i];
    // Looks up the trigger's level as a node of the world.
    const auto count = [world = world](int node) {
      return CountLevels(NodeLocation(KQConstants::MAIN_UNIVERSE_KEY, world, "", node));
    };
    // The first node shows whether the world exists. If world 3 has 20 nodes, a trigger for level
    // 21 is reported; if the map has no world 30, its triggers are passed over.
    if (count(1) > 0 && count(level) == 0)
      report.At(fmt::format("/Triggers/{}", i)).Fault("the world {} has no level {}", world, level);
  }
}

void CheckOutOfMoves(const OutOfMovesVisualsProfile& visuals, const Ids&, ReferenceReporter& report) {
  // One of the two titles is enough to need the simplified UI.
  const bool hasText =
      !visuals.OptionalPlayOnText.DefaultTitle.empty() || !visuals.OptionalEndLevelText.DefaultTitle.empty();
  if (hasText && !visuals.IsSimplifiedUiEnabled)
    report.Advice("the texts are only shown if IsSimplifiedUiEnabled is true");
}

void CheckReminders(const LocalNotificationsProfile& reminders, const Ids&, ReferenceReporter& report) {
  for (size_t i = 0; i < reminders.Schedule.size(); ++i) {
    const LocalNotificationEntry& reminder = reminders.Schedule[i];
    // Either gap keeps the reminder from appearing. If both are missing, the finding names only
    // TextOptions, so DelayInHours comes up in the next check.
    if (reminder.DelayInHours <= 0 || reminder.TextOptions.empty())
      report.At(fmt::format("/Schedule/{}", i))
          .Fault("the reminder never appears: it lacks its {}",
                 reminder.TextOptions.empty() ? "TextOptions" : "DelayInHours");
  }
}

void CheckVideos(const VideoAdRewardsProfile& videos, const Ids&, ReferenceReporter& report) {
  // Nothing else matters if videos are switched off as a whole.
  if (!videos.GlobalAllowVideoAds) return;
  if (videos.OutOfLivesPopupAllowsVideoAds && videos.SuccessfulWatchRewards.empty())
    report.Fault("players get nothing for a video: SuccessfulWatchRewards is missing");
  // A recharge time shows that videos are wanted, so only then is a missing number of videos worth
  // advice.
  if (videos.VideoRechargeTimeMin > 0 && videos.MaxVideosAvailable < 1)
    report.Advice("no videos are offered: MaxVideosAvailable is missing");
}

/// The game only shows badges of events, and a tap opens the prompt.
void CheckBadges(const SagaMapBadgesProfile& badges, const Ids&, ReferenceReporter& report) {
  for (const auto& [place, keys] : badges.NonTriggeredBadgesByLocation) {
    for (const std::string& key : keys) {
      // The key names the event and its prompt. The event with its badge is tested first, since
      // the prompt can only be looked up in an event that exists.
      const LiveOpsEventIdentifier id(key);
      const auto event = Services::Need<LiveOpsManager>().GetLiveOpsEventForId(id);
      ReferenceReporter at = report.At("/NonTriggeredBadgesByLocation/" + place);
      if (!event || !event->GetExtension<BadgeLiveOpsExtension>(id)) {
        at.Fault("there is no event \"{}\" with a badge", id.EventId);
      } else if (!event->GetMessagePrompt(id)) {
        at.Fault("\"{}\" names no prompt of the event (valid: {})", key,
                 fmt::join(event->PromptsById.Keys(), ", "));
      }
    }
  }
}

void CheckMap(const MapSettingsProfile& map, const Ids&, ReferenceReporter& report) {
  // An empty MaxLevelId means that the map has no limit.
  if (!map.MaxLevelId.empty() && !IsLevel(map.MaxLevelId))
    report.Fault("the map has no level \"{}\", so it isn't limited", map.MaxLevelId);
}

/// Returns whether a level of this place asks for a box of the occasion.
bool IsOccasionAt(const std::string& place, const std::string& occasion) {
  // The place must be a node with levels, because the node and the first of its ids are used
  // without a test. CheckTriggers makes sure of this with IsNode before it calls.
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  const auto node = catalogue.GetLoader().GetNodeByIndex(NodeLocation(place));
  if (dynamic_cast<const GateNodeProfile*>(node.get()))
    return occasion.starts_with(Triggers::GateSkipPrefixGroupKey);
  if (dynamic_cast<const ShopNodeProfile*>(node.get())) return occasion == Triggers::ShopGroupKey;
  // The first level stands for the whole node when a boss level is told from an ordinary one.
  const auto level = catalogue.BuildMini(node->GetUniqueIds().front());
  const bool isBoss = level && level->Setup && level->Setup->Id == BossModeSessionProfile::SessionId;
  return occasion == (isBoss ? Triggers::BossLevelGroupKey : Triggers::LevelGroupKey);
}

/// The popup for skipping bosses always promises the same boxes.
void CheckPromisedBox(const std::string& occasion, const std::string& box, ReferenceReporter& report) {
  // Custom boxes may look like the promised ones.
  if (!ListUtils::Contains(MysteryBoxModule::GetMysteryBoxTiers(), box)) return;
  // Builds the occasion for each number of skipped bosses instead of reading the number from the
  // text. For the occasion that ends in 2, only the round with skipped = 2 compares the box; an
  // occasion with another ending matches no round.
  for (int skipped = 0; skipped <= 3; ++skipped) {
    const std::string promised = MysteryBoxModule::GetMysteryBoxTypeForNumberOfSkips(skipped);
    if (occasion == Triggers::GateSkipPrefixGroupKey + std::to_string(skipped) && box != promised)
      report.Advice("players who skip {} of the bosses expect the box \"{}\" instead of \"{}\"", skipped,
                    promised, box);
  }
}

void CheckTriggers(const Triggers& triggers, const Ids& ids, ReferenceReporter& report) {
  CheckId("box", triggers.DiamondBoxFTUEMysteryBoxIdentifier, ids.Boxes, report);
  std::vector<std::string> occasions = {Triggers::LevelGroupKey, Triggers::BossLevelGroupKey,
                                        Triggers::ShopGroupKey};
  // Adds the occasions with 0 to 3 skipped bosses. CheckPromisedBox goes through the same numbers,
  // so both loops have to change together.
  for (int skipped = 0; skipped <= 3; ++skipped)
    occasions.push_back(Triggers::GateSkipPrefixGroupKey + std::to_string(skipped));
  for (const auto& [place, boxByOccasion] : triggers.MysteryBoxIdentifierGroupsByNodeLocation) {
    ReferenceReporter at = report.At("/MysteryBoxIdentifierGroupsByNodeLocation/" + place);
    const bool isNode = IsNode(place);
    if (!isNode) at.Fault("the map has no place \"{}\"", place);
    for (const auto& [occasion, box] : boxByOccasion) {
      CheckId("occasion", occasion, occasions, at);
      // CheckId has already reported an unknown occasion, and a missing place is reported above.
      // Leaving both out here avoids a second finding for the same slip, and IsOccasionAt can't be
      // asked about a missing place anyway.
      if (isNode && ListUtils::Contains(occasions, occasion) && !IsOccasionAt(place, occasion))
        at.Fault("players never get the box for \"{}\" here: the place is of another kind", occasion);
      CheckId("box", box, ids.Boxes, at);
      if (occasion.starts_with(Triggers::GateSkipPrefixGroupKey)) CheckPromisedBox(occasion, box, at);
    }
  }
}

void CheckBoxes(const RewardsMysteryBoxesProfile& boxes, const Ids&, ReferenceReporter& report) {
  const std::vector<std::string> tiers = MysteryBoxModule::GetMysteryBoxTiers();
  // Standard boxes are named by their tier, so the id itself is compared. Other boxes may have any
  // id, but their BoxType must be one of the tiers.
  const bool isStandard = dynamic_cast<const StandardRewardsMysteryBoxesProfile*>(&boxes) != nullptr;
  for (const auto& [id, box] : boxes.MysteryBoxes) {
    ReferenceReporter at = report.At("/MysteryBoxes/" + id);
    if (isStandard) {
      CheckId("box", id, tiers, at);
    } else if (!ListUtils::Contains(tiers, box.BoxType)) {
      at.Unknown("BoxType", box.BoxType, tiers);
    }
    // A slot is empty if none of its groups has options, and a box is if this holds for all its
    // slots. Since all_of is true for an empty list, a box without slots and a slot without groups
    // count as empty too.
    const auto isEmpty = [](const MysteryBoxItemSlotLootTable& slot) {
      return std::ranges::all_of(slot, [](const auto& group) { return group.second.Options.empty(); });
    };
    if (std::ranges::all_of(box.ItemSlots, isEmpty)) at.Fault("the box \"{}\" is empty", id);
  }
}

/// The player's progress is stored by the item's own id.
template <class Item>
void CompareIds(const OrderedMap<std::string, std::shared_ptr<const Item>>& items,
                ReferenceReporter& report) {
  for (const auto& [id, item] : items) {
    // The key in the file and the UniqueID have to agree: an item under "a" with the UniqueID "b"
    // is reported. Null items are passed over.
    if (item && item->UniqueID != id) report.Fault("\"{}\" has the UniqueID \"{}\"", id, item->UniqueID);
  }
}

void CheckMissionIds(const MissionDataProfile& missions, const Ids&, ReferenceReporter& report) {
  CompareIds(missions.MissionDataByUniqueID, report);
}

void CheckDeliveryIds(const StoryMissionDataProfile& deliveries, const Ids&, ReferenceReporter& report) {
  CompareIds(deliveries.StoryMissionsByUniqueID, report);
}

void CheckTask(const Mission& mission, const Ids& ids, ReferenceReporter& report) {
  if (!mission.IsValid())
    report.Fault(
        "the mission \"{}\" can't be offered: its Objective, ProgressRequired or a reward is missing",
        mission.UniqueID);
  // An empty RewardOverrideID passes CheckId, so a mission without a box of its own gets no
  // finding.
  if (const auto* categorized = dynamic_cast<const CategorizedMission*>(&mission))
    CheckId("box", categorized->RewardOverrideID, ids.Boxes, report);
}

void CheckServedCustomers(const ServeCustomersObjective& task, const Ids& ids, ReferenceReporter& report) {
  // An empty list and a list with an empty text differ: the first matches nobody, while the second
  // means all customers and passes CheckId, which accepts empty ids.
  if (task.Customers.empty())
    report.Fault("the objective can't be reached: Customers is missing (\"\" means all customers)");
  for (const std::string& customer : task.Customers) CheckId("customer", customer, ids.Customers, report);
}

/// `IsInLevelPrereq` compares worlds and nodes separately.
bool HasLevels(const NodeLocation& min, const NodeLocation& max) {
  // A range from world 2, node 10 to world 4, node 5 has no levels although world 3 lies between:
  // no node is at least 10 and at most 5.
  if (min.Universe != max.Universe || min.Node > max.Node) return false;
  // Goes through the worlds from 1 and stops at the first without a node 1, which is taken as the
  // end of the map. So a very high max.World doesn't make the loop long. Only the lowest node of
  // the range is looked up: for nodes 5 to 8 of worlds 2 to 3, these are node 5 of world 2 and
  // then of world 3. A lower limit below 1 is raised to 1, where the nodes start.
  for (int world = 1; world <= max.World && CountLevels({min.Universe, world, "", 1}) > 0; ++world) {
    if (world >= min.World && CountLevels({min.Universe, world, "", std::max(1, min.Node)}) > 0) return true;
  }
  return false;
}

void CheckRange(const IsInLevelPrereq& range, const Ids&, ReferenceReporter& report) {
  // Without a maximum, the minimum is used for both ends, and the range is a single place.
  const std::string& max = range.LevelIdMax.empty() ? range.LevelIdMin : range.LevelIdMax;
  try {
    // Ids that can't be parsed throw, and then lead to the same finding as a range without levels.
    if (HasLevels(LevelLocation(range.LevelIdMin).NodeLocation, LevelLocation(max).NodeLocation)) return;
  } catch (const std::invalid_argument&) {
    // Reported below.
  }
  report.Fault("no level is in the range from \"{}\" to \"{}\" (valid: main_<world>_<node>_<level>)",
               range.LevelIdMin, max);
}

void CheckMode(const LevelModePrereq& condition, const Ids&, ReferenceReporter& report) {
  std::vector<std::string> valid;
  for (const auto& setup : KQLevelProfileParser::Instance().GetAllPossibleSessions()) {
    // Several setups can share an id, and the finding should list each mode once.
    if (!ListUtils::Contains(valid, setup->Id)) valid.push_back(setup->Id);
  }
  if (!ListUtils::Contains(valid, condition.LevelMode))
    report.Unknown("LevelMode", condition.LevelMode, valid);
}

void CheckConnected(const FBConnectedPrereq& condition, const Ids&, ReferenceReporter& report) {
  if (condition.Negative) report.Fault("the condition is never met: Negative doesn't reverse it");
}

/// Outside of tasks, a condition that is never met locks something on purpose, such as deliveries.
void CheckConditions(const Objective& task, const Ids&, ReferenceReporter& report) {
  // The visit starts at the task, so conditions that are nested deeper in it are found too. Their
  // place is added to that of the task.
  ContentReferences::Visit(task, [&](const Describable& object, const std::string& place) {
    if (NegateablePrerequisite(true).IsEqual(&object))
      report.At(place).Fault("the condition is never met, since Negative is true");
  });
}

void CheckRequests(const AskOrSendLivesObjective& task, const Ids&, ReferenceReporter& report) {
  const auto& names = EnumNames<SocialEventType>::Names;
  // An empty type is a valid choice and passes. An unknown one gives advice and not a fault,
  // because the objective can still be reached, only by more kinds of requests than intended.
  const bool isKnown = std::find(std::begin(names), std::end(names), task.AskOrSendType) != std::end(names);
  if (!isKnown && !task.AskOrSendType.empty())
    report.Advice("all requests and gifts to friends count: unknown AskOrSendType \"{}\" (valid: {})",
                  task.AskOrSendType, fmt::join(names, ", "));
}

// Asks an objective for the stars of the world how much progress it requires, and takes this as
// the number of stars. With no other field set, it stands for all stars of the world.
int CountStars(int world) {
  StarsInWorldObjective all;
  all.WorldId = world;
  return all.GetProgressRequired();
}

void CheckStars(const CompleteWorldObjective& task, const Ids&, ReferenceReporter& report) {
  // `MaxLevelId` may hide the world for now.
  if (CountLevels({KQConstants::MAIN_UNIVERSE_KEY, task.WorldId, "", 1}) == 0) {
    report.Fault("the map has no world {}: WorldId starts at 1", task.WorldId);
  } else if (task.GetProgressRequired() > CountStars(task.WorldId)) {
    // GetProgressRequired gives the goal in stars and not in percent, so it can be compared with
    // the number of stars in the world.
    report.Fault("the objective can't be reached: ProgressRequired is a percentage of the world's stars");
  }
}

void CheckStarTiers(const MissionLiveOpsExtension& event, const Ids&, ReferenceReporter& report) {
  const auto* task = event.EventMission
                         ? dynamic_cast<const CompleteWorldObjective*>(event.EventMission->Objective.get())
                         : nullptr;
  // Stays 0 if the event has no mission or its objective is of another kind. The test below then
  // skips the tiers.
  const int stars = task ? CountStars(task->WorldId) : 0;
  // Only the last tier is compared, which relies on the tiers being in rising order. In a world
  // with 90 stars, a last tier of 90 passes and one of 91 is reported.
  if (stars > 0 && !event.Tiers.empty() && event.Tiers.back().ProgressRequired > stars)
    report.Fault("the tier for {} is never reached: the world has {} stars",
                 event.Tiers.back().ProgressRequired, stars);
}

void CheckDelivery(const ChainMission& delivery, const Ids&, ReferenceReporter& report) {
  if (!delivery.IsValid())
    report.Fault(
        "the delivery \"{}\" can't be offered: its DisplayTitle, MinutesAllowedToCompleteChain or a task is "
        "missing",
        delivery.UniqueID);
}

/// The first three tiers have the prices for a delivery's tasks; higher tiers only have rewards.
void CheckExtensions(const StoryMissionSystemSettingsProfile& settings, const Ids&,
                     ReferenceReporter& report) {
  // Shortest extension that passes, in milliseconds. A value of 30, perhaps meant as minutes, is
  // reported, while 1,800,000 (30 minutes) passes.
  constexpr int64_t minute = 60'000;
  for (const char* tier : {"0", "1", "2"}) {
    const StoryTierSettings* task = settings.SettingsByTier.Find(tier);
    // Tiers that the settings don't have are passed over.
    if (!task || task->CostAndTimeData.AmountOfTimeExtensionMilliseconds >= minute) continue;
    report.At(fmt::format("/SettingsByTier/{}/CostAndTimeData", tier))
        .Fault("players would pay {} coins for {} milliseconds", task->CostAndTimeData.CoinCost,
               task->CostAndTimeData.AmountOfTimeExtensionMilliseconds);
  }
}

void CheckMissionRewards(const MissionSystemSettingsProfile& settings, const Ids& ids,
                         ReferenceReporter& report) {
  for (const auto& [category, box] : settings.RewardIDsByCategory)
    CheckId("box", box, ids.Boxes, report.At("/RewardIDsByCategory/" + category));
}

void CheckOfferedMissions(const WeightedMissions& offered, const Ids& ids, ReferenceReporter& report) {
  // Only the ids are compared, not their weights.
  for (const std::string& id : offered.WeightsByUniqueId.Keys()) CheckId("mission", id, ids.Missions, report);
}

void CheckOfferedDeliveries(const StoryMissionListProfile& offered, const Ids& ids,
                            ReferenceReporter& report) {
  // The first delivery has a field of its own and is only looked up among all deliveries. It
  // needn't be in the list of active ones.
  CheckId("delivery", offered.FirstStoryMissionUniqueID, ids.Deliveries, report);
  for (const std::string& id : offered.ActiveStoryMissionUniqueIDs)
    CheckId("delivery", id, ids.Deliveries, report);
}

void CheckChosenTutorials(const TutorialManagementOptionSelectionProfile& chosen, const Ids& ids,
                          ReferenceReporter& report) {
  for (const auto& [topic, id] : chosen.TutorialSequenceIdentifiersByConceptKey) {
    ReferenceReporter at = report.At("/TutorialSequenceIdentifiersByConceptKey/" + topic);
    CheckId("tutorial", id, ids.Tutorials.Keys(), at);
    // Find gives null for an id that CheckId has reported, so a wrong id leads to one finding. The
    // second test is for tutorials that exist but belong to another topic.
    const std::string* key = ids.Tutorials.Find(id);
    if (key && *key != topic)
      at.Fault("the tutorial \"{}\" never appears: its ConceptKey is \"{}\"", id, *key);
  }
}

void CheckTutorialStart(const TutorialSequence& tutorial, const Ids&, ReferenceReporter& report) {
  CheckId("TriggerPoint", tutorial.TriggerPoint, TutorialTriggerPoints::GetAllTriggerPoints(), report);
  const auto needsMove = [](const auto& step) {
    // The word `template` is needed because the type of step depends on the lambda's auto
    // parameter; without it, the < would be read as a comparison. Null steps need no move.
    const auto board = step ? step->template GetExtensionType<BoardInteractionTutorialExtension>() : nullptr;
    return board && !board->TouchableBoardLocations.empty();
  };
  // ShouldBlockInteractions holds for the whole tutorial, so one step that waits for a touch on
  // the board is enough to get stuck.
  if (tutorial.ShouldBlockInteractions && std::ranges::any_of(tutorial.Steps, needsMove))
    report.Fault("players can't make the move, since ShouldBlockInteractions also blocks the board");
}

/// Players can't do anything during a delay. Longer ones are probably in milliseconds instead of seconds.
void CheckDelay(const char* field, float seconds, ReferenceReporter& report) {
  // In seconds. A delay of exactly 10 passes, and one of 500, probably meant as milliseconds,
  // gives advice.
  constexpr float limit = 10;
  if (seconds > limit) report.Advice("players have to wait: the {} is {} seconds", field, seconds);
}

void CheckStepDelays(const NarrativeStep& step, const Ids&, ReferenceReporter& report) {
  CheckDelay("DelaySecondsUntilAppear", step.DelaySecondsUntilAppear, report);
  CheckDelay("DelaySecondsUntilExit", step.DelaySecondsUntilExit, report);
  // This delay exists only in the derived class, so it needs a cast. The two delays above are
  // checked for each kind of step.
  if (const auto* tutorial = dynamic_cast<const TutorialStep*>(&step))
    CheckDelay("DelaySecondsUntilVignetteAndFirstStepStart",
               tutorial->DelaySecondsUntilVignetteAndFirstStepStart, report);
}

void CheckPartDelays(const NarrativeExtension& part, const Ids&, ReferenceReporter& report) {
  CheckDelay("DelayBeforeStart", part.DelayBeforeStart, report);
  // As in CheckStepDelays, a derived class adds a delay of its own.
  if (const auto* button = dynamic_cast<const ButtonTutorialExtension*>(&part))
    CheckDelay("DelayBeforeAppearance", button->DelayBeforeAppearance, report);
}

// Shared by the rules for conditions, used boosters and gifts below, so that they all accept the
// same boosters. An empty id passes, as in CheckId.
void CheckBooster(const std::string& id, ReferenceReporter& report) {
  CheckId("booster", id, BoosterOptions::Available(), report);
}

void CheckTutorialConditions(const ConditionalTutorialTriggerOptions& conditions, const Ids&,
                             ReferenceReporter& report) {
  CheckBooster(conditions.PreGame_PlayerMustHaveBoosterId, report);
}

void CheckLevelConditions(const LevelTutorialConditions& conditions, const Ids&, ReferenceReporter& report) {
  CheckBooster(conditions.InGame_PlayerMustHaveBoosterId, report);
}

void CheckUsedBooster(const BoosterInteractionTutorialExtension& part, const Ids&,
                      ReferenceReporter& report) {
  CheckBooster(part.InGameBoostersActive, report);
}

void CheckGift(const ClaimBoosterTutorialExtension& gift, const Ids&, ReferenceReporter& report) {
  CheckBooster(gift.ClaimedBooster, report);
  // CheckBooster accepts an empty id, so a missing booster has to be caught here. A fake booster
  // makes up for an amount of 0, but not for a missing ClaimedBooster.
  if (gift.ClaimedBooster.empty() || (gift.AmountOfFreeBoosters < 1 && !gift.IncludeFakeBooster))
    report.Fault("the gift is empty: it needs a ClaimedBooster and its AmountOfFreeBoosters");
}

void CheckWindow(const NavigatorSelectorTutorialExtension& part, const Ids&, ReferenceReporter& report) {
  CheckId("window", part.NavigationOptionToSelect, NavigatorViewOptionKeys::NavigationOptionsList(), report);
}

void CheckPointer(const EmphasisComponent& pointer, const Ids&, ReferenceReporter& report) {
  // Unlike most lists of valid values here, these two are written out, so a new type or direction
  // has to be added by hand.
  CheckId("Type", pointer.Type, {"Arrow", "Pointer"}, report);
  CheckId("SquareDirectionToPoint", pointer.SquareDirectionToPoint,
          {"Top", "TopRight", "Right", "BottomRight", "Bottom", "BottomLeft", "Left", "TopLeft"}, report);
}

void CheckCharacter(const StaticSpineCharacterDisplayData& character, const Ids&, ReferenceReporter& report) {
  auto* known = SpineAnimationCharacterContent::Instance();
  const std::string &rig = character.CharacterRig,
                    seller = StaticSpineCharacter::PellForChatBubbleSpineUniqueID;
  // Without the content of the characters there is nothing to compare with, and an empty rig means
  // that no character is chosen.
  if (!known || rig.empty()) return;
  // The field may hold the name of a character or the id of a rig, so one match is enough.
  if (!known->GetInfoForCharacterName(rig) && !known->GetRigById(rig, true)) {
    std::vector<std::string> valid = known->Info.Keys();
    valid.push_back(seller);
    // Returns here, since the poses to compare with depend on the character, and this one is
    // unknown.
    return report.Unknown("character", rig, valid);
  }
  // The seller has poses of its own. The search finds its id anywhere in the rig's name, so names
  // with something added before or after it get the same poses.
  CheckId("pose", character.CharacterState,
          rig.find(seller) != std::string::npos ? StaticSpineCharacter::GetAllPellPoseOptions()
                                                : StaticSpineCharacter::GetAllCustomerPoseOptions(),
          report);
}

void CheckPromoter(const CharacterConfiguration& character, const Ids&, ReferenceReporter& report) {
  auto* characters = SpineAnimationCharacterContent::Instance();
  const std::string& name = character.RigName;
  // A character that is switched off isn't checked, even if its name is wrong.
  if (!characters || !character.IsEnabled || name.empty()) return;
  const auto known = characters->GetInfoForCharacterName(name);
  // The name of a character leads to its rig by the AssetIdentifier. Any other name is tried as
  // the id of a rig.
  const auto rig = characters->GetRigById(known ? known->Identifier.AssetIdentifier : name, true);
  if (!rig) return report.Unknown("character", name, characters->Info.Keys());
  std::vector<std::string> animations;
  for (const SkeletonAnimation& animation : rig->Animations) animations.push_back(animation.Name);
  // The skin and both animations are compared with those of this one rig, so the names of another
  // character's animations are reported. Fields that are left empty pass.
  CheckId("skin", character.SkinName, rig->Skins.Keys(), report);
  CheckId("animation", character.AnimationName, animations, report);
  CheckId("animation", character.StoreBannerAnimationName, animations, report);
}

/// Characters without a rig may have a picture.
void CheckCustomerPreset(const CustomerPreset& customer, const Ids&, ReferenceReporter& report) {
  const auto* rigs = SpineAnimationCharacterContent::Instance();
  const auto* contents = ContentAccessor::Instance();
  // Without a ContentAccessor or its pictures, hasPicture is false and only the rigs count.
  // Without rigs, nothing is reported, since a missing character couldn't be told from missing
  // content.
  const auto* pictures = contents ? contents->GetContent<SpriteCharacterContent>() : nullptr;
  const bool hasPicture = pictures && pictures->GetSpriteForCharacterId(customer.CharacterName);
  if (rigs && !hasPicture && !rigs->GetInfoForCharacterName(customer.CharacterName))
    report.Unknown("character", customer.CharacterName, rigs->Info.Keys());
}

/// Checks an object if it is of the rule's class.
using SettingsRule = void (*)(const Describable& object, const Ids& ids, ReferenceReporter& report);

// Turns a check for one class into a SettingsRule. The check is a template argument, so each pair
// of class and check becomes a plain function with the same signature, which fits into the
// constexpr table below.
template <class T, void (*Check)(const T&, const Ids&, ReferenceReporter&)>
void ForClass(const Describable& object, const Ids& ids, ReferenceReporter& report) {
  if (const auto* typed = dynamic_cast<const T*>(&object)) Check(*typed, ids, report);
}

// A new rule needs a check for its class and an entry here. An object can match several entries:
// one of a derived class also meets the rules for its base classes, as a CompleteWorldObjective
// meets those for objectives. The order only decides in which order the findings of an object
// appear.
constexpr SettingsRule SettingsRules[] = {
    ForClass<LevelTypePrerequisite, CheckCondition>,
    ForClass<RewardableItemSettingsProfile, CheckItems>,
    ForClass<AppRatingProfile, CheckRating>,
    ForClass<OutOfMovesVisualsProfile, CheckOutOfMoves>,
    ForClass<LocalNotificationsProfile, CheckReminders>,
    ForClass<VideoAdRewardsProfile, CheckVideos>,
    ForClass<SagaMapBadgesProfile, CheckBadges>,
    ForClass<MapSettingsProfile, CheckMap>,
    ForClass<Triggers, CheckTriggers>,
    ForClass<RewardsMysteryBoxesProfile, CheckBoxes>,
    ForClass<MissionDataProfile, CheckMissionIds>,
    ForClass<StoryMissionDataProfile, CheckDeliveryIds>,
    ForClass<Mission, CheckTask>,
    ForClass<ServeCustomersObjective, CheckServedCustomers>,
    ForClass<IsInLevelPrereq, CheckRange>,
    ForClass<LevelModePrereq, CheckMode>,
    ForClass<FBConnectedPrereq, CheckConnected>,
    ForClass<Objective, CheckConditions>,
    ForClass<AskOrSendLivesObjective, CheckRequests>,
    ForClass<CompleteWorldObjective, CheckStars>,
    ForClass<MissionLiveOpsExtension, CheckStarTiers>,
    ForClass<ChainMission, CheckDelivery>,
    ForClass<StoryMissionSystemSettingsProfile, CheckExtensions>,
    ForClass<MissionSystemSettingsProfile, CheckMissionRewards>,
    ForClass<WeightedMissions, CheckOfferedMissions>,
    ForClass<StoryMissionListProfile, CheckOfferedDeliveries>,
    ForClass<TutorialManagementOptionSelectionProfile, CheckChosenTutorials>,
    ForClass<TutorialSequence, CheckTutorialStart>,
    ForClass<ConditionalTutorialTriggerOptions, CheckTutorialConditions>,
    ForClass<LevelTutorialConditions, CheckLevelConditions>,
    ForClass<BoosterInteractionTutorialExtension, CheckUsedBooster>,
    ForClass<ClaimBoosterTutorialExtension, CheckGift>,
    ForClass<NavigatorSelectorTutorialExtension, CheckWindow>,
    ForClass<EmphasisComponent, CheckPointer>,
    ForClass<NarrativeStep, CheckStepDelays>,
    ForClass<NarrativeExtension, CheckPartDelays>,
    ForClass<StaticSpineCharacterDisplayData, CheckCharacter>,
    ForClass<CharacterConfiguration, CheckPromoter>,
    ForClass<CustomerPreset, CheckCustomerPreset>,
};

}  // namespace

void SettingsCheck::Ids::AddFrom(const Describable& content) {
  // Adds to the lists and keeps what is there, so ListIds can call this for one setting after the
  // other. The visit also finds profiles that are nested in an event's variables.
  ContentReferences::Visit(content, [this](const Describable& object, const std::string&) {
    if (const auto* boxes = dynamic_cast<const CustomRewardsMysteryBoxesProfile*>(&object))
      std::ranges::copy(boxes->MysteryBoxes.Keys(), std::back_inserter(Boxes));
    if (const auto* missions = dynamic_cast<const MissionDataProfile*>(&object))
      std::ranges::copy(missions->MissionDataByUniqueID.Keys(), std::back_inserter(Missions));
    if (const auto* deliveries = dynamic_cast<const StoryMissionDataProfile*>(&object))
      std::ranges::copy(deliveries->StoryMissionsByUniqueID.Keys(), std::back_inserter(Deliveries));
    if (const auto* tutorials = dynamic_cast<const TutorialManagementDataProfile*>(&object)) {
      // The topic is stored with the id, since CheckChosenTutorials compares it. A tutorial that
      // is null keeps its id and gets an empty topic.
      for (const auto& [id, tutorial] : tutorials->TutorialSequencesByIdentifier)
        Tutorials.Set(id, tutorial ? tutorial->ConceptKey : "");
    }
  });
}

SettingsCheck::SettingsCheck(const ContentFiles::Source& files) {
  // The first four settings define boxes, missions, deliveries and tutorials, from which AddFrom
  // takes the ids. The last two only choose among deliveries and tutorials; Check needs them for
  // events that replace the items. A file that can't be read is left out of _settings, so its ids
  // are missing from the lists.
  for (const char* key :
       {CustomRewardsMysteryBoxesProfile::ContentVariableKey, MissionDataProfile::ContentVariableKey,
        StoryMissionDataProfile::ContentVariableKey, TutorialManagementDataProfile::ContentVariableKey,
        StoryMissionListProfile::ContentVariableKey,
        TutorialManagementOptionSelectionProfile::ContentVariableKey}) {
    const std::string name = LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key);
    if (const auto content = ContentFiles::Read("LiveOps/Defaults/" + name + ".json", files).Content)
      _settings.Set(key, content);
  }
  const auto presets = std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(
      ContentFiles::Read(LevelCheck::Presets, files).Content);
  // Customers come from the level presets and not from the settings. If the presets can't be read,
  // the list stays empty and CheckId skips the customers.
  if (presets) _customers = presets->CustomerPresets.Customers.Keys();
}

SettingsCheck::Ids SettingsCheck::ListIds(const LiveOpsEventProfile* event) const {
  Ids ids;
  // The tiers of the game are valid in any case; AddFrom then appends the custom boxes.
  ids.Boxes = MysteryBoxModule::GetMysteryBoxTiers();
  ids.Customers = _customers;
  for (const auto& [key, content] : _settings) {
    // A variable of the event takes the place of the game's setting with the same key. If it has a
    // Default, the ids of the game's setting aren't valid during the event. Without a Default,
    // they are kept in addition to the event's own ids, which are added below.
    const auto* own = event ? event->Variables.Find(key) : nullptr;
    if (!own || !own->Default) ids.AddFrom(*content);
  }
  if (event) ids.AddFrom(*event);
  return ids;
}

std::vector<ContentReferences::Finding> SettingsCheck::Check(const Describable& content) const {
  // Runs all rules on a content with the given ids. It is used for the content itself and, further
  // below, for the game's lists with the ids of an event.
  const auto find = [](const Describable& checked, const Ids& ids) {
    std::vector<ContentReferences::Finding> findings;
    ContentReferences::Visit(checked, [&](const Describable& object, const std::string& place) {
      ReferenceReporter report(findings, place);
      for (const SettingsRule rule : SettingsRules) rule(object, ids, report);
    });
    return findings;
  };
  const auto* event = dynamic_cast<const LiveOpsEventProfile*>(&content);
  const Ids ids = ListIds(event);
  auto findings = find(content, ids);
  if (!event) return findings;
  // Players may complete a delivery or a payment after the event, when its boxes are gone.
  const std::vector<std::string> lasting = ListIds(nullptr).Boxes;
  // A box is gone if it exists only in the event: the lasting ones are the tiers and the custom
  // boxes of the game's settings. Rewards without the prefix of boxes aren't affected.
  const auto isGone = [&](const RewardGrant& reward) {
    return reward.Id.starts_with(MysteryBoxModule::MysteryBoxPrefix) &&
           !ListUtils::Contains(lasting, reward.Id);
  };
  ContentReferences::Visit(*event, [&](const Describable& object, const std::string& place) {
    ReferenceReporter report(findings, place);
    const auto* reward = dynamic_cast<const RewardGrant*>(&object);
    // The place tells what the reward belongs to: only those in a variable whose name starts with
    // "Deliveries." are part of deliveries.
    if (reward && place.starts_with("/Variables/Deliveries.") && isGone(*reward))
      report.Advice("players only get the box \"{}\" during the event, but deliveries go on", reward->Id);
    const auto* sold = dynamic_cast<const ProductLiveOpsExtension*>(&object);
    const auto product = sold ? sold->GetProduct() : nullptr;
    // Ends only the call for this object, and the visit goes on. Products that cost no real money
    // have no payment that could arrive late.
    if (!product || product->CostType != CostType::RealCurrency) return;
    if (std::ranges::none_of(product->Rewards, isGone)) return;
    // The difference between fault and advice is whether the loss is certain: a one-time purchase
    // ends the event by itself, while otherwise the box is lost only if the payment comes too
    // late.
    if (sold->IsOneTimePurchase) {
      report.Fault("players pay for a box that they don't get: the payment ends the event with its boxes");
    } else {
      report.Advice("players only get the event's own box if their payment arrives during the event");
    }
  });
  // The game's lists may name deliveries and tutorials that the event's own ones replace.
  for (const auto& [items, list] :
       {std::pair(StoryMissionDataProfile::ContentVariableKey, StoryMissionListProfile::ContentVariableKey),
        {TutorialManagementDataProfile::ContentVariableKey,
         TutorialManagementOptionSelectionProfile::ContentVariableKey}}) {
    const auto used = _settings.Get(list);
    // Nothing can clash if the game's list wasn't read, if the event keeps the game's items, or if
    // it brings its own list, which was checked with the rest of the event.
    if (!used || !event->Variables.Contains(items) || event->Variables.Contains(list)) continue;
    // The game's list is checked against the ids that are valid during the event. Only the first
    // finding is quoted, as one is enough to show that the event needs a list of its own. It is
    // reported at the event's items, since the list itself isn't part of the event.
    const auto missing = find(*used, ids);
    if (!missing.empty())
      ReferenceReporter(findings, "/Variables/" + std::string(items))
          .Advice("during the event, {} has an {}", list, missing.front().Text);
  }
  return findings;
}
