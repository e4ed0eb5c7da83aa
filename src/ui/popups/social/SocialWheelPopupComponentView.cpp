#include "ui/popups/social/SocialWheelPopupComponentView.h"

#include "context/DeviceInfo.h"
#include "engine/resources/ObjectLink.h"
#include "meta/social/SocialService.h"
#include "presentation/popups/KQPopupAccessor.h"

void SocialWheelPopupComponentView::Describe(Fields& fields) {
  fields("Scroller", Scroller, FieldRule::Required);
  fields("PlayerCell", PlayerCell, FieldRule::Required);
  fields("ConnectOrInviteButton", ConnectOrInviteButton, FieldRule::Required);
  fields("LeaderboardInnerEdge", LeaderboardInnerEdge);
  fields("MaxFriendsToShow", MaxFriendsToShow);
}

void SocialWheelPopupComponentView::OnCreate() {
  Scroller->SetSource(this);
  ConnectOrInviteButton->Clicked.ListenForever([this] { ConnectOrInvite(); });
}

void SocialWheelPopupComponentView::PopulateLeaderboardWithPlayerScore(const LevelLocation& level,
                                                                       float myScore,
                                                                       const std::string& entry) {
  _levelLocation = level;
  _myScore = myScore;
  _entry = entry;
  Clean();
  const PlayerFriendsManager* friends = PlayerFriendsManager::GetInstance();
  Object().SetActive(SocialService::Instance && friends);
  if (!Object().IsSelfActive()) return;
  const bool isConnected = !SocialService::Instance->WillConnectOrReconnect();
  ConnectOrInviteButton->Object().SetActive(!isConnected);
  Scroller->Object().SetActive(isConnected);
  if (LeaderboardInnerEdge) LeaderboardInnerEdge->SetActive(isConnected);
  if (!isConnected) return;
  AddRanking(friends->GetTopFriendScoresForLevelWithPlayerScore(level, myScore, MaxFriendsToShow));
  Scroller->ReloadData();
}

void SocialWheelPopupComponentView::AddRanking(const std::vector<SocialPlayerRankingData>& ranking) {
  for (const SocialPlayerRankingData& player : ranking) {
    const int place = static_cast<int>(PlayerViewData.size()) + 1;
    // Below all friends that are shown, others may still come in between.
    const bool isFurtherDown = player.IsCurrentPlayer && player.PlayerRank > MaxFriendsToShow + 1;
    PlayerViewData.push_back({isFurtherDown ? player.PlayerRank : place, player});
  }
}

ListCell* SocialWheelPopupComponentView::GetCellView(RecyclingList& list, int dataIndex, int) {
  auto* row = list.TakeCell<SocialPlayerRankView>(PlayerCell);
  if (row) row->Populate(PlayerViewData[static_cast<size_t>(dataIndex)]);
  return row;
}

void SocialWheelPopupComponentView::ConnectOrInvite() {
  if (!DeviceInfo::HasInternet()) {
    KQPopupAccessor::ShowNoInternetPopup();
    return;
  }
  ISocialService* service = SocialService::Instance;
  if (!service || !service->WillConnectOrReconnect()) return;
  service->Connect(_entry, [self = Handle(this)] {
    if (!self) return;
    self->RefreshAfterConnectToFacebook();
    self->Connected();
  });
}

void SocialWheelPopupComponentView::RefreshAfterConnectToFacebook() {
  PopulateLeaderboardWithPlayerScore(_levelLocation, _myScore, _entry);
}
