#include "validation/SettingsCheck.h"

#include <algorithm>

#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Services.h"
#include "framework/values/ListUtils.h"
#include "guidance/missions/CategorizedMissionProfiles.h"
#include "guidance/missions/Objectives.h"
#include "guidance/missions/Prerequisites.h"
#include "guidance/story/StoryMissionProfiles.h"
#include "guidance/tutorials/OverlayTutorialExtensions.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "liveops/events/MissionLiveOps.h"
#include "liveops/events/ReferenceReporter.h"
#include "meta/catalogue/MapSettingsProfile.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/Prerequisite.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/skeletons/SpineAnimationContent.h"
#include "validation/LevelCheck.h"

namespace {

using Ids = SettingsCheck::Ids;
using Boxes = CustomRewardsMysteryBoxesProfile;
using Triggers = RewardsMysteryBoxTriggerPointsProfile;

/// Optional references are empty. Without valid ids, because their file can't be read, nothing is checked.
void CheckId(const char* kind, const std::string& id, const std::vector<std::string>& valid,
             ReferenceReporter report) {
  if (!id.empty() && !valid.empty() && !ListUtils::Contains(valid, id)) report.Unknown(kind, id, valid);
}

/// Returns the number of levels at the place, 0 if there is no such node.
size_t CountLevels(const NodeLocation& place) {
  const auto node = Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(place);
  return node ? node->GetUniqueIds().size() : 0;
}

bool IsLevel(const std::string& id) {
  try {
    const LevelLocation level(id);
    return level.LocationIndexInNode > 0 &&
           static_cast<size_t>(level.LocationIndexInNode) <= CountLevels(level.NodeLocation);
  } catch (const std::invalid_argument&) {
    return false;
  }
}

bool IsNode(const std::string& id) {
  try {
    return CountLevels(NodeLocation(id)) > 0;
  } catch (const std::invalid_argument&) {
    return false;
  }
}

void CheckCondition(const LevelTypePrerequisite& condition, const Ids&, ReferenceReporter& report) {
  if (!IsLevel(condition.LevelId))
    report.Fault("the map has no level \"{}\" (valid: main_<world>_<node>_<level>)", condition.LevelId);
}

void CheckMap(const MapSettingsProfile& map, const Ids&, ReferenceReporter& report) {
  if (!map.MaxLevelId.empty() && !IsLevel(map.MaxLevelId))
    report.Fault("the map has no level \"{}\", so it isn't limited", map.MaxLevelId);
}

void CheckTriggers(const Triggers& triggers, const Ids& ids, ReferenceReporter& report) {
  CheckId("box", triggers.DiamondBoxFTUEMysteryBoxIdentifier, ids.Boxes, report);
  std::vector<std::string> occasions = {Triggers::LevelGroupKey, Triggers::BossLevelGroupKey,
                                        Triggers::ShopGroupKey};
  for (int skipped = 0; skipped <= 3; ++skipped)
    occasions.push_back(Triggers::GateSkipPrefixGroupKey + std::to_string(skipped));
  for (const auto& [place, boxByOccasion] : triggers.MysteryBoxIdentifierGroupsByNodeLocation) {
    ReferenceReporter at = report.At("/MysteryBoxIdentifierGroupsByNodeLocation/" + place);
    if (!IsNode(place)) at.Fault("the map has no place \"{}\"", place);
    for (const auto& [occasion, box] : boxByOccasion) {
      CheckId("occasion", occasion, occasions, at);
      CheckId("box", box, ids.Boxes, at);
    }
  }
}

void CheckBoxTypes(const Boxes& boxes, const Ids&, ReferenceReporter& report) {
  for (const auto& [id, box] : boxes.MysteryBoxes)
    CheckId("BoxType", box.BoxType, MysteryBoxModule::GetMysteryBoxTiers(), report.At("/MysteryBoxes/" + id));
}

/// The player's progress is stored by the item's own id.
template <class Item>
void CompareIds(const OrderedMap<std::string, std::shared_ptr<const Item>>& items,
                ReferenceReporter& report) {
  for (const auto& [id, item] : items) {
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
  if (const auto* categorized = dynamic_cast<const CategorizedMission*>(&mission))
    CheckId("box", categorized->RewardOverrideID, ids.Boxes, report);
}

void CheckServedCustomers(const ServeCustomersObjective& task, const Ids& ids, ReferenceReporter& report) {
  if (task.Customers.empty())
    report.Fault("the objective can't be reached: Customers is missing (\"\" means all customers)");
  for (const std::string& customer : task.Customers) CheckId("customer", customer, ids.Customers, report);
}

/// `IsInLevelPrereq` compares worlds and nodes separately.
bool HasLevels(const NodeLocation& min, const NodeLocation& max) {
  if (min.Universe != max.Universe || min.Node > max.Node) return false;
  for (int world = 1; world <= max.World && CountLevels({min.Universe, world, "", 1}) > 0; ++world) {
    if (world >= min.World && CountLevels({min.Universe, world, "", std::max(1, min.Node)}) > 0) return true;
  }
  return false;
}

void CheckRange(const IsInLevelPrereq& range, const Ids&, ReferenceReporter& report) {
  const std::string& max = range.LevelIdMax.empty() ? range.LevelIdMin : range.LevelIdMax;
  try {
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
    if (!ListUtils::Contains(valid, setup->Id)) valid.push_back(setup->Id);
  }
  if (!ListUtils::Contains(valid, condition.LevelMode))
    report.Unknown("LevelMode", condition.LevelMode, valid);
}

void CheckConnected(const FBConnectedPrereq& condition, const Ids&, ReferenceReporter& report) {
  if (condition.Negative) report.Fault("the condition is never met: Negative doesn't reverse it");
}

void CheckRequests(const AskOrSendLivesObjective& task, const Ids&, ReferenceReporter& report) {
  const auto& names = EnumNames<SocialEventType>::Names;
  const bool isKnown = std::find(std::begin(names), std::end(names), task.AskOrSendType) != std::end(names);
  if (!isKnown && !task.AskOrSendType.empty())
    report.Advice("all requests and gifts to friends count: unknown AskOrSendType \"{}\" (valid: {})",
                  task.AskOrSendType, fmt::join(names, ", "));
}

int CountStars(int world) {
  StarsInWorldObjective all;
  all.WorldId = world;
  return all.GetProgressRequired();
}

void CheckStars(const CompleteWorldObjective& task, const Ids&, ReferenceReporter& report) {
  const int stars = CountStars(task.WorldId);
  if (stars == 0) {
    report.Fault("the map has no world {}: WorldId starts at 1", task.WorldId);
  } else if (task.GetProgressRequired() > stars) {
    report.Fault("the objective can't be reached: ProgressRequired is a percentage of the world's stars");
  }
}

void CheckStarTiers(const MissionLiveOpsExtension& event, const Ids&, ReferenceReporter& report) {
  const auto* task = event.EventMission
                         ? dynamic_cast<const CompleteWorldObjective*>(event.EventMission->Objective.get())
                         : nullptr;
  const int stars = task ? CountStars(task->WorldId) : 0;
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
  constexpr int64_t minute = 60'000;
  for (const char* tier : {"0", "1", "2"}) {
    const StoryTierSettings* task = settings.SettingsByTier.Find(tier);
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
  for (const std::string& id : offered.WeightsByUniqueId.Keys()) CheckId("mission", id, ids.Missions, report);
}

void CheckOfferedDeliveries(const StoryMissionListProfile& offered, const Ids& ids,
                            ReferenceReporter& report) {
  CheckId("delivery", offered.FirstStoryMissionUniqueID, ids.Deliveries, report);
  for (const std::string& id : offered.ActiveStoryMissionUniqueIDs)
    CheckId("delivery", id, ids.Deliveries, report);
}

void CheckChosenTutorials(const TutorialManagementOptionSelectionProfile& chosen, const Ids& ids,
                          ReferenceReporter& report) {
  for (const auto& [topic, id] : chosen.TutorialSequenceIdentifiersByConceptKey) {
    ReferenceReporter at = report.At("/TutorialSequenceIdentifiersByConceptKey/" + topic);
    CheckId("tutorial", id, ids.Tutorials.Keys(), at);
    const std::string* key = ids.Tutorials.Find(id);
    if (key && *key != topic)
      at.Fault("the tutorial \"{}\" never appears: its ConceptKey is \"{}\"", id, *key);
  }
}

void CheckTutorialStart(const TutorialSequence& tutorial, const Ids&, ReferenceReporter& report) {
  CheckId("TriggerPoint", tutorial.TriggerPoint, TutorialTriggerPoints::GetAllTriggerPoints(), report);
  const auto needsMove = [](const auto& step) {
    const auto board = step ? step->template GetExtensionType<BoardInteractionTutorialExtension>() : nullptr;
    return board && !board->TouchableBoardLocations.empty();
  };
  if (tutorial.ShouldBlockInteractions && std::ranges::any_of(tutorial.Steps, needsMove))
    report.Fault("players can't make the move, since ShouldBlockInteractions also blocks the board");
}

/// Players can't do anything during a delay. Longer ones are probably in milliseconds instead of seconds.
void CheckDelay(const char* field, float seconds, ReferenceReporter& report) {
  constexpr float limit = 10;
  if (seconds > limit) report.Advice("players have to wait: the {} is {} seconds", field, seconds);
}

void CheckStepDelays(const NarrativeStep& step, const Ids&, ReferenceReporter& report) {
  CheckDelay("DelaySecondsUntilAppear", step.DelaySecondsUntilAppear, report);
  CheckDelay("DelaySecondsUntilExit", step.DelaySecondsUntilExit, report);
  if (const auto* tutorial = dynamic_cast<const TutorialStep*>(&step))
    CheckDelay("DelaySecondsUntilVignetteAndFirstStepStart",
               tutorial->DelaySecondsUntilVignetteAndFirstStepStart, report);
}

void CheckPartDelays(const NarrativeExtension& part, const Ids&, ReferenceReporter& report) {
  CheckDelay("DelayBeforeStart", part.DelayBeforeStart, report);
  if (const auto* button = dynamic_cast<const ButtonTutorialExtension*>(&part))
    CheckDelay("DelayBeforeAppearance", button->DelayBeforeAppearance, report);
}

void CheckCharacter(const StaticSpineCharacterDisplayData& character, const Ids&, ReferenceReporter& report) {
  auto* known = SpineAnimationCharacterContent::Instance();
  const std::string &rig = character.CharacterRig,
                    seller = StaticSpineCharacter::PellForChatBubbleSpineUniqueID;
  if (!known || rig.empty()) return;
  if (!known->GetInfoForCharacterName(rig) && !known->GetRigById(rig, true)) {
    std::vector<std::string> valid = known->Info.Keys();
    valid.push_back(seller);
    return report.Unknown("character", rig, valid);
  }
  CheckId("pose", character.CharacterState,
          rig.find(seller) != std::string::npos ? StaticSpineCharacter::GetAllPellPoseOptions()
                                                : StaticSpineCharacter::GetAllCustomerPoseOptions(),
          report);
}

/// Characters without a rig may have a picture.
void CheckCustomerPreset(const CustomerPreset& customer, const Ids&, ReferenceReporter& report) {
  const auto* rigs = SpineAnimationCharacterContent::Instance();
  const auto* contents = ContentAccessor::Instance();
  const auto* pictures = contents ? contents->GetContent<SpriteCharacterContent>() : nullptr;
  const bool hasPicture = pictures && pictures->GetSpriteForCharacterId(customer.CharacterName);
  if (rigs && !hasPicture && !rigs->GetInfoForCharacterName(customer.CharacterName))
    report.Unknown("character", customer.CharacterName, rigs->Info.Keys());
}

/// Checks an object if it is of the rule's class.
using SettingsRule = void (*)(const Describable& object, const Ids& ids, ReferenceReporter& report);

template <class T, void (*Check)(const T&, const Ids&, ReferenceReporter&)>
void ForClass(const Describable& object, const Ids& ids, ReferenceReporter& report) {
  if (const auto* typed = dynamic_cast<const T*>(&object)) Check(*typed, ids, report);
}

constexpr SettingsRule SettingsRules[] = {
    ForClass<LevelTypePrerequisite, CheckCondition>,
    ForClass<MapSettingsProfile, CheckMap>,
    ForClass<Triggers, CheckTriggers>,
    ForClass<Boxes, CheckBoxTypes>,
    ForClass<MissionDataProfile, CheckMissionIds>,
    ForClass<StoryMissionDataProfile, CheckDeliveryIds>,
    ForClass<Mission, CheckTask>,
    ForClass<ServeCustomersObjective, CheckServedCustomers>,
    ForClass<IsInLevelPrereq, CheckRange>,
    ForClass<LevelModePrereq, CheckMode>,
    ForClass<FBConnectedPrereq, CheckConnected>,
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
    ForClass<NarrativeStep, CheckStepDelays>,
    ForClass<NarrativeExtension, CheckPartDelays>,
    ForClass<StaticSpineCharacterDisplayData, CheckCharacter>,
    ForClass<CustomerPreset, CheckCustomerPreset>,
};

}  // namespace

void SettingsCheck::Ids::AddFrom(const Describable& content) {
  ContentReferences::Visit(content, [this](const Describable& object, const std::string&) {
    if (const auto* boxes = dynamic_cast<const CustomRewardsMysteryBoxesProfile*>(&object))
      std::ranges::copy(boxes->MysteryBoxes.Keys(), std::back_inserter(Boxes));
    if (const auto* missions = dynamic_cast<const MissionDataProfile*>(&object))
      std::ranges::copy(missions->MissionDataByUniqueID.Keys(), std::back_inserter(Missions));
    if (const auto* deliveries = dynamic_cast<const StoryMissionDataProfile*>(&object))
      std::ranges::copy(deliveries->StoryMissionsByUniqueID.Keys(), std::back_inserter(Deliveries));
    if (const auto* tutorials = dynamic_cast<const TutorialManagementDataProfile*>(&object)) {
      for (const auto& [id, tutorial] : tutorials->TutorialSequencesByIdentifier)
        Tutorials.Set(id, tutorial ? tutorial->ConceptKey : "");
    }
  });
}

SettingsCheck::SettingsCheck(const ContentFiles::Source& files)
    : _ids{MysteryBoxModule::GetMysteryBoxTiers(), {}, {}, {}, {}} {
  for (const char* key :
       {CustomRewardsMysteryBoxesProfile::ContentVariableKey, MissionDataProfile::ContentVariableKey,
        StoryMissionDataProfile::ContentVariableKey, TutorialManagementDataProfile::ContentVariableKey}) {
    const std::string name = LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(key);
    const auto content = ContentFiles::Read("LiveOps/Defaults/" + name + ".json", files).Content;
    if (content) _ids.AddFrom(*content);
  }
  const auto presets = std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(
      ContentFiles::Read(LevelCheck::Presets, files).Content);
  if (presets) _ids.Customers = presets->CustomerPresets.Customers.Keys();
}

std::vector<ContentReferences::Finding> SettingsCheck::Check(const Describable& content) const {
  // An event may bring both a list and its items.
  Ids ids = _ids;
  ids.AddFrom(content);
  std::vector<ContentReferences::Finding> findings;
  ContentReferences::Visit(content, [&](const Describable& object, const std::string& place) {
    ReferenceReporter report(findings, place);
    for (const SettingsRule rule : SettingsRules) rule(object, ids, report);
  });
  return findings;
}
