/*
 * Starts a level by setting up boosters and sending the start package, followed by a board
 * animation package. The start package also carries tutorial data: the tutorial profile and the
 * positions of items to point out. These positions come from the board's tutorial rules, or from a
 * powerup on the board for two particular tutorials. LoadLevelProfile has to run before Act for
 * the profile part to be filled.
 */
#include "level/rules/session/KQGameStartMechanic.h"

#include "framework/core/SharedKind.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/rules/elements/KQPlacementRulesBoardElement.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/ColorClearPowerup.h"

void EnterLevelTutorialData::Describe(Fields& fields) {
  fields("TutorialProfile", TutorialProfile);
  fields("GeneratedItemPositions", GeneratedItemPositions);
}

void KQGameStartUpdatePackage::Describe(Fields& fields) {
  GameStartUpdatePackage::Describe(fields);
  fields("EnterLevelTutorialData", EnterLevelTutorialData);
}

KQGameStartMechanic::KQGameStartMechanic() {
  AddRequiredCommunicator<BoardCommunicator>();
}

const std::string& KQGameStartMechanic::TutorialBoardElementLink() {
  static const std::string link = PlacementRulesBoardElement::GetElementId() + "!tutorial";
  return link;
}

void KQGameStartMechanic::LoadLevelProfile(const LevelProfile& profile) {
  GameStartMechanic::LoadLevelProfile(profile);
  // Keeps a plain pointer without ownership, so the profile must outlive its use in Act. It is
  // null for other profile types, and the tutorial profile is then left out.
  _profile = dynamic_cast<const KQSessionProfile*>(&profile);
}

bool KQGameStartMechanic::Act() {
  auto package = std::make_shared<KQGameStartUpdatePackage>();
  package->PreBoosterUpdates = SetupBoosters();
  package->EnterLevelTutorialData = GetEnterLevelDataForTutorial();
  // Boosters are set up before the tutorial data is gathered, so the search for a powerup sees the
  // board as they left it.
  SendPackage(std::move(package));
  SendPackage(std::make_shared<BoardAnimateUpdatePackage>());
  return true;
}

std::shared_ptr<KQPlacementRulesBoardElement> KQGameStartMechanic::FindRules() const {
  const auto& elements = GetCommunicator<BoardCommunicator>()->BoardElements();
  return AsShared<KQPlacementRulesBoardElement>(elements.GetElement(TutorialBoardElementLink()));
}

EnterLevelTutorialData KQGameStartMechanic::GetEnterLevelDataForTutorial() const {
  EnterLevelTutorialData data;
  // Only the first group of rules supplies positions. With no rules the field stays unset, unless
  // a powerup tutorial fills it below.
  if (const auto rules = FindRules(); rules && !rules->Rules.empty()) {
    data.GeneratedItemPositions.emplace(rules->Rules[0].begin(), rules->Rules[0].end());
  }
  if (!_profile || !_profile->TutorialProfile) return data;
  data.TutorialProfile = _profile->TutorialProfile;
  const std::string& tutorial = data.TutorialProfile->AtLevelBeginTutorialID;
  const Kind* powerup = tutorial == "snow-cone-booster"  ? &ColorClearPowerup::ClassKind
                        : tutorial == "face-pop-booster" ? &ColorChangerPowerup::ClassKind
                                                         : nullptr;
  // Any other tutorial keeps the positions taken from the rules.
  if (!powerup) return data;
  std::optional<PositionProfile> position;
  for (const Cell* cell : GetCommunicator<BoardCommunicator>()->Layout().GetAllCells()) {
    const CellElement* element = cell->GetElementOnLayer<MainLayer>();
    if (!element || !element->GetKind().Is(*powerup)) continue;
    position = cell->GetPosition();
    // The first match in cell order is enough, since only one position is reported.
    break;
  }
  // Replaces positions from the rules with a single entry. If the board has no such powerup, that
  // entry is still added but holds no position.
  data.GeneratedItemPositions.emplace(1, position);
  return data;
}
