#include "ui/popups/level/LoseMissionsProgressConfirmationPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/localization/LocalizationManager.h"
#include "guidance/missions/Missions.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {

constexpr size_t MaxLines = 3;
constexpr size_t MaxIcons = 3;

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
  for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size())) {
    text.replace(at, from.size(), to);
  }
}

std::string Join(const std::vector<std::string>& parts) {
  std::string joined;
  for (const std::string& part : parts) joined += (joined.empty() ? "" : "_") + part;
  return joined;
}

std::vector<std::string> CleanElementsList(std::vector<std::string> elementSets) {
  std::ranges::sort(elementSets);
  for (std::string& set : elementSets) set = LoseMissionsProgressConfirmationPopup::CleanElement(set);
  return elementSets;
}

std::string NameCustomers(const std::vector<std::string>& customers) {
  std::string name = customers.empty() ? "" : customers.front().substr(0, customers.front().find(' '));
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return name.empty() ? "customers" : name;
}

std::string NameElements(const std::vector<std::string>& elementSets) {
  std::string name = Join(CleanElementsList(elementSets));
  constexpr std::string_view popsicles = "popsicles_";
  // "popsicles_blue_red" says it once.
  if (elementSets.size() > 1 && name.find(popsicles) != name.rfind(popsicles)) {
    ReplaceAll(name, popsicles, "");
    name = std::string(popsicles) + name;
  }
  return name;
}

}  // namespace

void MissionBadgesLayoutView::Describe(Fields& fields) {
  fields("BadgeImagesList", BadgeImagesList, FieldRule::Required);
}

void MissionBadgesLayoutView::FillImages(const std::vector<std::shared_ptr<Sprite>>& sprites) {
  const size_t count = std::min(sprites.size(), BadgeImagesList.size());
  for (size_t i = 0; i < count; ++i) BadgeImagesList[i]->Sprite = sprites[i];
}

void LoseMissionsProgressConfirmationPopup::Describe(Fields& fields) {
  ContinueGameBasePopup::Describe(fields);
  fields("MissionBadgesContainer", MissionBadgesContainer, FieldRule::Required);
  fields("LayoutsInOrder", LayoutsInOrder, FieldRule::Required);
  fields("MissionProgressLabels", MissionProgressLabels, FieldRule::Required);
  fields("MissionIcons", MissionIcons);
}

void LoseMissionsProgressConfirmationPopup::Populate(Input input) {
  ContinueGameBasePopup::Populate(std::move(input));
  if (!Configuration.Plus5MovesProduct) return;
  _lines.clear();
  for (const auto& label : MissionProgressLabels) label->Object().SetActive(false);
  auto missions = Configuration.MissionsSummary
                      ? Configuration.MissionsSummary->MissionSnapshotsByProvider
                      : decltype(MissionsLevelProgressSummary::MissionSnapshotsByProvider)();
  // Those of events come first, then the story's. Only the others have pictures.
  using Summary = MissionsLevelProgressSummary;
  ShowMissions(missions[Summary::LiveOpsKey], nullptr);
  missions.Remove(Summary::LiveOpsKey);
  Icons icons;
  if (HasRoom()) {
    ShowMissions(missions[Summary::StoryKey], &icons);
    missions.Remove(Summary::StoryKey);
    for (const auto& [provider, snapshots] : missions) ShowMissions(snapshots, &icons);
  }
  ShowBadges(std::move(icons));
}

bool LoseMissionsProgressConfirmationPopup::HasRoom() const {
  return _lines.size() < std::min(MaxLines, MissionProgressLabels.size());
}

void LoseMissionsProgressConfirmationPopup::ShowMissions(
    const std::vector<MissionLevelProgressSnapshot>& missions, Icons* icons) {
  const MissionLifecycle* lifecycle = MissionLifecycle::Instance;
  if (!lifecycle) return;
  for (const MissionLevelProgressSnapshot& snapshot : missions) {
    if (!HasRoom()) return;
    const auto mission = lifecycle->GetMissionProgressForMissionUniqueID(snapshot.MissionUniqueId);
    if (!mission || !mission->MissionObjective) continue;
    if (icons && icons->size() < MaxIcons) {
      const auto own = MissionIcons.Get(mission->MissionObjective->TypeName());
      const auto icon = own ? own : MissionIcons.Get(DefaultIcon);
      if (icon) icons->push_back(icon);
    }
    AddLine(*mission, snapshot.ObjectiveTrackedProgress);
  }
}

void LoseMissionsProgressConfirmationPopup::AddLine(const MissionProgress& mission, int progress) {
  const std::string key = MakeDescriptionKey(mission);
  const auto* moves = dynamic_cast<const FinishLevelWithMovesObjective*>(mission.MissionObjective.get());
  LocalizationManager& texts = *LocalizationManager::Instance;
  const std::string description = key.empty() ? mission.DisplayText.GetText()
                                  : moves && moves->ReqMovesLeft > 0
                                      ? texts.Localize(key, {moves->ReqMovesLeft})
                                      : texts.Localize(key);
  auto line = std::ranges::find(_lines, description, &Line::Description);
  if (line == _lines.end()) line = _lines.insert(line, {description, 0});
  line->Progress += progress;
  const Handle<Label>& label = MissionProgressLabels[static_cast<size_t>(line - _lines.begin())];
  label->Text = fmt::format("{} x {}", line->Progress, description);
  label->Object().SetActive(true);
}

void LoseMissionsProgressConfirmationPopup::ShowBadges(Icons icons) {
  MissionBadgesContainer->SetActive(!icons.empty());
  for (const auto& row : LayoutsInOrder) {
    const bool fits = row->BadgeImagesList.size() == icons.size();
    row->Object().SetActive(fits);
    if (fits) row->FillImages(icons);
  }
}

void LoseMissionsProgressConfirmationPopup::OptOut() {
  DoNotContinueGame();
  Close();
}

std::string LoseMissionsProgressConfirmationPopup::MakeDescriptionKey(const MissionProgress& mission) {
  const Objective* objective = mission.MissionObjective.get();
  std::string name;
  if (const auto* serve = dynamic_cast<const ServeCustomersObjective*>(objective)) {
    name = NameCustomers(serve->Customers);
  } else if (const auto* broken = dynamic_cast<const BreakElementsObjective*>(objective)) {
    if (broken->ElementSets.empty()) return "";
    name = NameElements(broken->ElementSets);
  } else if (const auto* powerups = dynamic_cast<const FormPowerupsObjective*>(objective)) {
    name = CleanElement(powerups->ElementSetId);
  } else if (const auto* combos = dynamic_cast<const FormCombosObjective*>(objective)) {
    name = Join(CleanElementsList({combos->ElementSetId, combos->ElementSetId2}));
  } else if (const auto* moves = dynamic_cast<const FinishLevelWithMovesObjective*>(objective)) {
    name = moves->ReqMovesLeft < 1 ? "0" : "X";
  }
  return "mission_" + objective->LocalizedDescriptionKey() + "_" + name;
}

std::string LoseMissionsProgressConfirmationPopup::CleanElement(const std::string& elementSet) {
  std::string name = elementSet;
  if (const size_t end = name.find(';'); end != std::string::npos) {
    name.erase(0, end + 1);
    ReplaceAll(name, ";", "");
  }
  // In this order: later ones find what earlier ones left.
  static constexpr std::pair<std::string_view, std::string_view> names[] = {
      {"element_cell_tile!match_", "popsicles_"},
      {"element_cell_powerup!match_", ""},
      {"element_cell_", ""},
      {"!match_", ""},
      {"powerup_", ""},
      {"powerup", ""},
      {"!", ""},
      {"layer_0", ""},
      {"RED", "red"},
      {"BLU", "blue"},
      {"GRN", "green"},
      {"YLW", "yellow"},
      {"ORG", "orange"},
      {"PRP", "purple"},
      {"encase", "ice"},
      {"movable-rock", "jawbreakers"},
      {"rock", "sundaes"},
      {"tile", "popsicles"},
      {"underlay-collectable", "cookies"},
      {"mochi-bomb", "rootbeers"},
      {"harvest-collector", "honey"},
      {"line-clear", "missicle"},
      {"double-burst-clear", "bonbomb"},
      {"color-clear", "snowcone"},
      {"color-changer", "facepop"}};
  for (const auto& [from, to] : names) ReplaceAll(name, from, to);
  return name;
}

Popup* KQPopupAccessor::OpenWarnLoseMissionProgressPopup(ContinueGameInput input) {
  return Open<LoseMissionsProgressConfirmationPopup>("LoseMissionsProgressConfirmationPopup",
                                                     &LoseMissionsProgressConfirmationPopup::Populate,
                                                     std::move(input));
}
