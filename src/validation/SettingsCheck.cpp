#include "validation/SettingsCheck.h"

#include <algorithm>

#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Services.h"
#include "framework/values/ListUtils.h"
#include "guidance/missions/CategorizedMissionProfiles.h"
#include "guidance/story/StoryMissionProfiles.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "liveops/events/ReferenceReporter.h"
#include "meta/catalogue/MapSettingsProfile.h"
#include "meta/catalogue/NodeProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/Prerequisite.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/skeletons/SpineAnimationContent.h"

namespace {

using Triggers = RewardsMysteryBoxTriggerPointsProfile;

/// Returns the ids in the settings file of the class, or nothing if it can't be read.
template <class T>
std::vector<std::string> ReadIds(const ContentFiles::Source& files, auto items) {
  const std::string name = LiveOpsVariableDefaultsManager::ConvertKeyToDefaultFileName(T::ContentVariableKey);
  const auto content = ContentFiles::Read("LiveOps/Defaults/" + name + ".json", files).Content;
  const auto* settings = dynamic_cast<const T*>(content.get());
  return settings ? (settings->*items).Keys() : std::vector<std::string>();
}

/// Optional references are empty.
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

/// The player's progress is stored by the item's own id.
template <class Item>
void CompareIds(const OrderedMap<std::string, std::shared_ptr<const Item>>& items, ReferenceReporter report) {
  for (const auto& [id, item] : items) {
    if (item && item->UniqueID != id) report.Fault("\"{}\" has the UniqueID \"{}\"", id, item->UniqueID);
  }
}

void CheckBoxes(const Triggers& triggers, const std::vector<std::string>& boxes,
                const ReferenceReporter& report) {
  CheckId("box", triggers.DiamondBoxFTUEMysteryBoxIdentifier, boxes,
          report.At("/DiamondBoxFTUEMysteryBoxIdentifier"));
  std::vector<std::string> occasions = {Triggers::LevelGroupKey, Triggers::BossLevelGroupKey,
                                        Triggers::ShopGroupKey};
  for (int skipped = 0; skipped <= 3; ++skipped)
    occasions.push_back(Triggers::GateSkipPrefixGroupKey + std::to_string(skipped));
  for (const auto& [place, boxByOccasion] : triggers.MysteryBoxIdentifierGroupsByNodeLocation) {
    ReferenceReporter at = report.At("/MysteryBoxIdentifierGroupsByNodeLocation/" + place);
    if (!IsNode(place)) at.Fault("the map has no place \"{}\"", place);
    for (const auto& [occasion, box] : boxByOccasion) {
      CheckId("occasion", occasion, occasions, at);
      CheckId("box", box, boxes, at);
    }
  }
}

void CheckCharacter(const StaticSpineCharacterDisplayData& character, const ReferenceReporter& report) {
  auto* known = SpineAnimationCharacterContent::Instance();
  const std::string& rig = character.CharacterRig;
  if (!known || rig.empty()) return;
  if (!known->GetInfoForCharacterName(rig) && !known->GetRigById(rig, true)) {
    std::vector<std::string> valid = known->Info.Keys();
    valid.emplace_back(StaticSpineCharacter::PellForChatBubbleSpineUniqueID);
    return CheckId("character", rig, valid, report);
  }
  const bool isSeller = rig.find(StaticSpineCharacter::PellForChatBubbleSpineUniqueID) != std::string::npos;
  CheckId("pose", character.CharacterState,
          isSeller ? StaticSpineCharacter::GetAllPellPoseOptions()
                   : StaticSpineCharacter::GetAllCustomerPoseOptions(),
          report);
}

}  // namespace

SettingsCheck::SettingsCheck(const ContentFiles::Source& files)
    : _boxes(
          ReadIds<CustomRewardsMysteryBoxesProfile>(files, &CustomRewardsMysteryBoxesProfile::MysteryBoxes)),
      _missions(ReadIds<MissionDataProfile>(files, &MissionDataProfile::MissionDataByUniqueID)),
      _deliveries(ReadIds<StoryMissionDataProfile>(files, &StoryMissionDataProfile::StoryMissionsByUniqueID)),
      _tutorials(ReadIds<TutorialManagementDataProfile>(
          files, &TutorialManagementDataProfile::TutorialSequencesByIdentifier)) {
  std::ranges::copy(MysteryBoxModule::GetMysteryBoxTiers(), std::back_inserter(_boxes));
}

std::vector<ContentReferences::Finding> SettingsCheck::Check(const Describable& content) const {
  std::vector<ContentReferences::Finding> findings;
  ContentReferences::Visit(content, [&](const Describable& object, const std::string& place) {
    ReferenceReporter report(findings, place);
    if (const auto* condition = dynamic_cast<const LevelTypePrerequisite*>(&object)) {
      if (!IsLevel(condition->LevelId))
        report.Fault("the map has no level \"{}\" (valid: main_<world>_<node>_<level>)", condition->LevelId);
    } else if (const auto* map = dynamic_cast<const MapSettingsProfile*>(&object)) {
      if (!map->MaxLevelId.empty() && !IsLevel(map->MaxLevelId))
        report.Fault("the map has no level \"{}\", so it isn't limited", map->MaxLevelId);
    } else if (const auto* missions = dynamic_cast<const MissionDataProfile*>(&object)) {
      CompareIds(missions->MissionDataByUniqueID, report.At("/MissionDataByUniqueID"));
    } else if (const auto* stories = dynamic_cast<const StoryMissionDataProfile*>(&object)) {
      CompareIds(stories->StoryMissionsByUniqueID, report.At("/StoryMissionsByUniqueID"));
    } else if (const auto* triggers = dynamic_cast<const Triggers*>(&object)) {
      CheckBoxes(*triggers, _boxes, report);
    } else if (const auto* boxes = dynamic_cast<const CustomRewardsMysteryBoxesProfile*>(&object)) {
      for (const auto& [id, box] : boxes->MysteryBoxes)
        CheckId("BoxType", box.BoxType, MysteryBoxModule::GetMysteryBoxTiers(),
                report.At("/MysteryBoxes/" + id));
    } else if (const auto* settings = dynamic_cast<const MissionSystemSettingsProfile*>(&object)) {
      for (const auto& [category, box] : settings->RewardIDsByCategory)
        CheckId("box", box, _boxes, report.At("/RewardIDsByCategory/" + category));
    } else if (const auto* mission = dynamic_cast<const Mission*>(&object)) {
      if (!mission->IsValid())
        report.Fault(
            "the mission \"{}\" can't be offered: its Objective, ProgressRequired or a reward is missing",
            mission->UniqueID);
      if (const auto* categorized = dynamic_cast<const CategorizedMission*>(mission))
        CheckId("box", categorized->RewardOverrideID, _boxes, report.At("/RewardOverrideID"));
    } else if (const auto* offered = dynamic_cast<const WeightedMissions*>(&object)) {
      for (const std::string& id : offered->WeightsByUniqueId.Keys())
        CheckId("mission", id, _missions, report);
    } else if (const auto* deliveries = dynamic_cast<const StoryMissionListProfile*>(&object)) {
      CheckId("delivery", deliveries->FirstStoryMissionUniqueID, _deliveries, report);
      for (const std::string& id : deliveries->ActiveStoryMissionUniqueIDs)
        CheckId("delivery", id, _deliveries, report);
    } else if (const auto* chosen = dynamic_cast<const TutorialManagementOptionSelectionProfile*>(&object)) {
      for (const auto& [topic, id] : chosen->TutorialSequenceIdentifiersByConceptKey)
        CheckId("tutorial", id, _tutorials, report.At("/TutorialSequenceIdentifiersByConceptKey/" + topic));
    } else if (const auto* tutorial = dynamic_cast<const TutorialSequence*>(&object)) {
      CheckId("TriggerPoint", tutorial->TriggerPoint, TutorialTriggerPoints::GetAllTriggerPoints(), report);
    } else if (const auto* character = dynamic_cast<const StaticSpineCharacterDisplayData*>(&object)) {
      CheckCharacter(*character, report);
    }
  });
  return findings;
}
