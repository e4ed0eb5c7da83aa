/*
 * Turns the mission snapshots of a level into a short list of texts, pictures and an event badge,
 * shown along with the offer of moves. Populate works through the providers in order of priority:
 * ShowMissions picks the missions and pictures, AddLine merges and writes the texts, and
 * ShowBadges finally picks the row that fits. The number of lines collected so far decides,
 * through HasRoom, whether more missions are added.
 */
#include "ui/popups/level/LoseMissionsProgressConfirmationPopup.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/MissionLiveOps.h"
#include "presentation/controls/LocalImage.h"
#include "presentation/popups/LevelPopups.h"

namespace {

constexpr size_t MaxLines = 3;
constexpr size_t MaxIcons = 3;
constexpr const char *LiveOpsKey = "LiveOps", *StoryKey = "Story";

/// Returns the objective's description, such as "strawberries". Falls back to the mission's description.
std::string DescriptionOf(const MissionProgress& mission) {
  const std::string description = mission.GetObjective()->GetDescription();
  return description.empty() ? mission.Description().GetText() : description;
}

/// Returns the badge of an active event with one of these missions.
std::optional<LiveOpsPromptImage> FindEventArt(const std::vector<MissionLevelProgressSnapshot>& missions) {
  if (missions.empty()) return std::nullopt;
  for (const LiveOpsEventTracker& event : Services::Need<LiveOpsManager>().GetActiveEvents()) {
    const auto badge = event.Profile->GetExtension<BadgeLiveOpsExtension>(event.Id);
    const auto own = event.Profile->GetExtension<MissionLiveOpsExtension>(event.Id);
    // Skips silenced events and those without a badge or a mission; the first remaining event
    // whose mission is listed wins.
    if (!badge || !own || !own->EventMission || LiveOpsManager::IsSilenced(event)) continue;
    if (std::ranges::count(missions, own->EventMission->UniqueID,
                           &MissionLevelProgressSnapshot::MissionUniqueId))
      return badge->Image;
  }
  return std::nullopt;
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
  fields("EventBadgeContainer", EventBadgeContainer, FieldRule::Required);
  fields("EventImageArt", EventImageArt, FieldRule::Required);
  fields("MissionBadgesContainer", MissionBadgesContainer, FieldRule::Required);
  fields("LayoutsInOrder", LayoutsInOrder, FieldRule::Required);
  fields("MissionProgressLabels", MissionProgressLabels, FieldRule::Required);
  fields("MissionIcons", MissionIcons);
}

void LoseMissionsProgressConfirmationPopup::Populate(Input input) {
  ContinueGameBasePopup::Populate(std::move(input));
  // Without a product the base class has already called OptOut, so the level has been answered and
  // the popup told to close.
  if (!Configuration.Plus5MovesProduct) return;
  // Starts from nothing, since AddLine adds to existing lines and shows only the labels it fills.
  _lines.clear();
  for (const auto& label : MissionProgressLabels) label->Object().SetActive(false);
  auto missions = Configuration.MissionsSummary
                      ? Configuration.MissionsSummary->MissionSnapshotsByProvider
                      : decltype(MissionsLevelProgressSummary::MissionSnapshotsByProvider)();
  // Missions of events come first, with the event's picture. Deliveries and other missions follow, with
  // pictures of their objectives.
  ShowEvent(missions[LiveOpsKey]);
  ShowMissions(missions[LiveOpsKey], nullptr);
  // Removed once handled, so that the loop over the remaining providers doesn't add them a second
  // time.
  missions.Remove(LiveOpsKey);
  Icons icons;
  if (HasRoom()) {
    ShowMissions(missions[StoryKey], &icons);
    missions.Remove(StoryKey);
    for (const auto& [provider, snapshots] : missions) ShowMissions(snapshots, &icons);
  }
  ShowBadges(std::move(icons));
}

// AddLine uses a line's index for its label, so the limit is the smaller of both numbers: with two
// labels there are at most two lines, although MaxLines is 3.
bool LoseMissionsProgressConfirmationPopup::HasRoom() const {
  return _lines.size() < std::min(MaxLines, MissionProgressLabels.size());
}

void LoseMissionsProgressConfirmationPopup::ShowEvent(
    const std::vector<MissionLevelProgressSnapshot>& missions) {
  const auto art = FindEventArt(missions);
  const bool isShown = art && !art->ImageName.empty();
  EventBadgeContainer->SetActive(isShown);
  if (isShown) EventImageArt->Set(KQLiveOpsManager::PathForImageName(*art), !art->IsDownloadedImage);
}

void LoseMissionsProgressConfirmationPopup::ShowMissions(
    const std::vector<MissionLevelProgressSnapshot>& missions, Icons* icons) {
  const MissionLifecycle& lifecycle = Services::Need<MissionLifecycle>();
  for (const MissionLevelProgressSnapshot& snapshot : missions) {
    if (!HasRoom()) return;
    const auto mission = lifecycle.GetMissionProgressForMissionUniqueID(snapshot.MissionUniqueId);
    // Snapshots without a known mission or objective take up no line.
    if (!mission || !mission->GetObjective()) continue;
    if (icons && icons->size() < MaxIcons) {
      const auto own = MissionIcons.Get(mission->GetObjectiveTypeName());
      // If there is neither a picture for the type nor a default one, the mission still gets its
      // line.
      const auto icon = own ? own : MissionIcons.Get(DefaultIcon);
      if (icon) icons->push_back(icon);
    }
    AddLine(*mission, snapshot.ObjectiveTrackedProgress);
  }
}

void LoseMissionsProgressConfirmationPopup::AddLine(const MissionProgress& mission, int progress) {
  const std::string description = DescriptionOf(mission);
  auto line = std::ranges::find(_lines, description, &Line::Description);
  // Inserting at the end may move the vector's storage, so the returned iterator replaces the old
  // one. Progress starts at 0 and is added below: two missions with 4 and 3 strawberries become
  // one line, "7 x strawberries".
  if (line == _lines.end()) line = _lines.insert(line, {description, 0});
  line->Progress += progress;
  const Handle<Label>& label = MissionProgressLabels[static_cast<size_t>(line - _lines.begin())];
  label->Text = fmt::format("{} x {}", line->Progress, description);
  label->Object().SetActive(true);
}

void LoseMissionsProgressConfirmationPopup::ShowBadges(Icons icons) {
  MissionBadgesContainer->SetActive(!icons.empty());
  for (const auto& row : LayoutsInOrder) {
    // The size must match exactly: two pictures need a row with two images, and if no row has that
    // size, none is visible.
    const bool fits = row->BadgeImagesList.size() == icons.size();
    row->Object().SetActive(fits);
    if (fits) row->FillImages(icons);
  }
}

void LoseMissionsProgressConfirmationPopup::OptOut() {
  // Unlike OutOfMovesPopup, this class has no Close of its own that declines, so the level is
  // answered here.
  DoNotContinueGame();
  Close();
}

Popup* LevelPopups::OpenWarnLoseMissionProgressPopup(ContinueGameInput input) {
  return Open<LoseMissionsProgressConfirmationPopup>("LoseMissionsProgressConfirmationPopup",
                                                     &LoseMissionsProgressConfirmationPopup::Populate,
                                                     std::move(input));
}
