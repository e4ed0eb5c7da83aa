/*
 * Holds the popup for game services together with its row data and its cell. The popup is the
 * source of its own list and answers the list's questions from _rows. Both kinds of content use
 * the same row type and differ in the fields they fill.
 */
#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/UiImage.h"
#include "presentation/popups/Popup.h"

struct GameServicesRow {
  // Value holds the formatted points on the leaderboard and is empty for achievements.
  std::string Name, Value;
  /// For achievements.
  bool HasStar = false;
  /// 0: shows the star instead.
  int Rank = 0;
  // Set only by the leaderboard, by comparing ids rather than names.
  bool IsPlayer = false;
};

class GameServicesCell : public ListCell {
 public:
  static constexpr const char* ClassName = "GameServicesCell";
  Handle<Label> Name, Value, Rank;
  Handle<UiImage> Star, Background;
  std::shared_ptr<Sprite> FullStar, EmptyStar;
  /// Tint of the player's own row.
  Color PlayerColor;

  void Describe(Fields& fields) override;
  void Populate(const GameServicesRow& row);
};

/// Achievements or leaderboard of the device's game services.
class GameServicesPopup : public Popup, public RecyclingListSource {
 public:
  static constexpr const char* ClassName = "GameServicesPopup";
  Handle<Label> Title;
  /// Message for an empty list.
  Handle<Label> EmptyText;
  Handle<RecyclingList> Scroller;
  std::shared_ptr<ObjectTemplate> Row;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void ShowLeaderboard();
  void ShowAchievements();

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(_rows.size()); }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(Row); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 private:
  // Replaces all rows; isReached is false if the request failed.
  void Show(std::vector<GameServicesRow> rows, bool isReached);

  std::vector<GameServicesRow> _rows;
};
