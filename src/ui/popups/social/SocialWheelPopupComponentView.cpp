/*
 * Shows a level's ranking while Facebook is connected, and a connect button otherwise.
 * PopulateLeaderboardWithPlayerScore stores its arguments, builds PlayerViewData and reloads the
 * scroller, which gets its rows from this component through GetCellView. When the connect flow
 * ends, the stored arguments serve to populate the view again.
 */
#include "ui/popups/social/SocialWheelPopupComponentView.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "presentation/popups/SocialPopups.h"

void SocialWheelPopupComponentView::Describe(Fields& fields) {
  fields("Scroller", Scroller, FieldRule::Required);
  fields("PlayerCell", PlayerCell, FieldRule::Required);
  fields("ConnectOrInviteButton", ConnectOrInviteButton, FieldRule::Required);
  fields("LeaderboardInnerEdge", LeaderboardInnerEdge);
  fields("MaxFriendsToShow", MaxFriendsToShow);
}

void SocialWheelPopupComponentView::OnCreate() {
  Scroller->SetSource(this);
  ConnectOrInviteButton->AddOnClickAction([this] { Connect(); });
}

void SocialWheelPopupComponentView::PopulateLeaderboardWithPlayerScore(const LevelLocation& level,
                                                                       int myScore,
                                                                       const std::string& entry) {
  _levelLocation = level;
  _myScore = myScore;
  _entry = entry;
  // Comes before the early return below, so a disconnected view holds no old rows, and AddRanking
  // can count places from 1.
  Clean();
  const bool isConnected = !FacebookButtonRig::WillConnectOrReconnectToFacebook();
  ConnectOrInviteButton->Object().SetActive(!isConnected);
  Scroller->Object().SetActive(isConnected);
  if (LeaderboardInnerEdge) LeaderboardInnerEdge->SetActive(isConnected);
  if (!isConnected) return;
  AddRanking(Services::Need<PlayerFriendsManager>().GetTopFriendScoresForLevelWithPlayerScore(
      level, myScore, MaxFriendsToShow));
  Scroller->ReloadData();
}

void SocialWheelPopupComponentView::AddRanking(const std::vector<SocialPlayerRankingData>& ranking) {
  for (const SocialPlayerRankingData& player : ranking) {
    const int place = static_cast<int>(PlayerViewData.size()) + 1;
    // If hidden friends rank above the player, shows the player's actual rank instead of the row number.
    const bool isFurtherDown = player.IsCurrentPlayer && player.PlayerRank > MaxFriendsToShow + 1;
    // With MaxFriendsToShow at 9, a player ranked 25th in the tenth row shows 25, while one ranked
    // 10th shows the row's place, as 10 is not above 9 + 1.
    PlayerViewData.push_back({isFurtherDown ? player.PlayerRank : place, player});
  }
}

ListCell* SocialWheelPopupComponentView::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* row = list.TakeCell<SocialPlayerRankView>(PlayerCell);
  // The list may have no cell to give; the null is then returned to it as it is.
  if (row) row->Populate(PlayerViewData[static_cast<size_t>(dataIndex)]);
  return row;
}

void SocialWheelPopupComponentView::Connect() {
  // Checked again on the tap, because the connection may have changed since the button was shown.
  if (!FacebookButtonRig::WillConnectOrReconnectToFacebook()) return;
  SocialPopups::DoConnectToFacebookPopupFlow(_entry, [self = Handle(this)] {
    if (!self) return;
    // Refreshes first, so that listeners of ConnectFlowEnded find the view up to date.
    self->RefreshAfterConnectToFacebook();
    self->ConnectFlowEnded();
  });
}

void SocialWheelPopupComponentView::RefreshAfterConnectToFacebook() {
  // Passes the object's own fields, so the assignments at the start of that method copy them onto
  // themselves, which changes nothing.
  PopulateLeaderboardWithPlayerScore(_levelLocation, _myScore, _entry);
}
