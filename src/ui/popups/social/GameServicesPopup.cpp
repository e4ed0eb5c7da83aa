/*
 * Loads scores or achievements from the platform's game services and shows them in one popup.
 * Opening it runs ShowLeaderboard or ShowAchievements, which set the title and a loading text and
 * start a request. The callback turns the answer into rows and gives them to Show, which stores
 * them in _rows and reloads the list. The list then fetches its cells through GetCellView, which
 * reads the same _rows.
 */
#include "ui/popups/social/GameServicesPopup.h"

#include <algorithm>

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "services/social/AchievementService.h"
#include "services/social/GooglePlayService.h"

void GameServicesCell::Describe(Fields& fields) {
  fields("Name", Name, FieldRule::Required);
  fields("Value", Value, FieldRule::Required);
  fields("Rank", Rank, FieldRule::Required);
  fields("Star", Star, FieldRule::Required);
  fields("Background", Background, FieldRule::Required);
  fields("FullStar", FullStar);
  fields("EmptyStar", EmptyStar);
  fields("PlayerColor", PlayerColor);
}

// Sets every part in both cases, because a reused cell still has the look of its former row. Rank
// 3 gives the text "3" and hides the star; rank 0 clears the text and shows the full or empty
// star.
void GameServicesCell::Populate(const GameServicesRow& row) {
  // Escaped, because names of players come from an online service.
  Name->Text = TextLayout::Escape(row.Name);
  Value->Text = row.Value;
  Star->Sprite = row.HasStar ? FullStar : EmptyStar;
  Star->Object().SetActive(row.Rank == 0);
  Rank->Text = row.Rank > 0 ? std::to_string(row.Rank) : "";
  Background->Color = row.IsPlayer ? PlayerColor : Color();
}

void GameServicesPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("Title", Title, FieldRule::Required);
  fields("EmptyText", EmptyText, FieldRule::Required);
  fields("Scroller", Scroller, FieldRule::Required);
  fields("Row", Row, FieldRule::Required);
}

void GameServicesPopup::OnStart() {
  Scroller->SetSource(this);
  Scroller->ReloadData();
}

void GameServicesPopup::Show(std::vector<GameServicesRow> rows, bool isReached) {
  _rows = std::move(rows);
  EmptyText->Object().SetActive(_rows.empty());
  // The text is visible only without rows. It then tells an answer with no entries from a request
  // that failed.
  LocalizedRichUiText::Show(EmptyText, isReached ? "GAME_SERVICES_EMPTY" : "GAME_SERVICES_AWAY");
  // Must follow the change of _rows, since the list takes its count and cells from there.
  Scroller->ReloadData();
}

void GameServicesPopup::ShowLeaderboard() {
  LocalizedRichUiText::Show(Title, "GAME_SERVICES_LEADERBOARD");
  LocalizedRichUiText::Show(EmptyText, "LOADING");
  GameServices& platform = Services::Need<GooglePlayService>().Platform();
  platform.LoadScores(GooglePlayService::StarsLeaderboard,
                      [self = Handle(this), player = platform.LocalUser().Id](const auto& answer) {
                        // The popup may be gone when the answer arrives, so the handle is tested
                        // before anything else.
                        if (!self) return;
                        std::vector<GameServicesRow> rows;
                        for (const GameServices::Score& score : answer.Value) {
                          GameServicesRow& row = rows.emplace_back();
                          row.Name = score.Player.Name;
                          row.Value = SpaceNumberFormatter::DisplayInt(static_cast<int>(score.Points), "n0");
                          // The row is already in the vector, so the first score gets rank 1.
                          // Ranks follow the order of the answer, and equal scores still get
                          // different ranks.
                          row.Rank = static_cast<int>(rows.size());
                          row.IsPlayer = score.Player.Id == player;
                        }
                        self->Show(std::move(rows), static_cast<bool>(answer));
                      });
}

void GameServicesPopup::ShowAchievements() {
  LocalizedRichUiText::Show(Title, "GAME_SERVICES_ACHIEVEMENTS");
  LocalizedRichUiText::Show(EmptyText, "LOADING");
  Services::Need<GooglePlayService>().Platform().LoadAchievements([self = Handle(this)](const auto& answer) {
    if (!self) return;
    std::vector<GameServicesRow> rows;
    const auto road = Services::Need<UniverseAccessor>().GetManager().GetUniverse();
    const bool isThere = answer && road;
    // Without a road the list stays empty, even if the services have answered.
    const auto ids = isThere ? AchievementService::FindOnTheRoad(*road) : std::vector<std::string>();
    for (const std::string& id : ids) {
      // The road decides which rows appear, and the answer only which stars are full. An
      // achievement at 99 percent, or one that the answer lacks, gets an empty star.
      const bool isEarned = std::ranges::any_of(
          answer.Value, [&](const auto& earned) { return earned.Id == id && earned.Percent >= 100; });
      rows.push_back({LocalizationManager::Instance->Localize("ACHIEVEMENT_" + id), "", isEarned});
    }
    self->Show(std::move(rows), static_cast<bool>(answer));
  });
}

ListCell* GameServicesPopup::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* cell = list.TakeCell<GameServicesCell>(Row);
  if (cell) cell->Populate(_rows[static_cast<size_t>(dataIndex)]);
  return cell;
}

void FriendsPopups::OpenLeaderboard() {
  Open<GameServicesPopup>("GameServicesPopup", &GameServicesPopup::ShowLeaderboard);
}

void FriendsPopups::OpenAchievements() {
  Open<GameServicesPopup>("GameServicesPopup", &GameServicesPopup::ShowAchievements);
}
