#pragma once

#include "ui/popups/social/SocialPlayerRankView.h"
#include "ui/social/FacebookButtonRig.h"

/// Ranking of the player and friends in a level, or an offer to connect to the social network.
class SocialWheelPopupComponentView : public Component, public RecyclingListSource {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "SocialWheelPopupComponentView";

  Handle<RecyclingList> Scroller;
  std::shared_ptr<ObjectTemplate> PlayerCell;
  Handle<FacebookButtonRig> ConnectOrInviteButton;
  /// Optional: shown with the list.
  Handle<EngineObject> LeaderboardInnerEdge;
  std::vector<SocialPlayerRankViewData> PlayerViewData;
  int MaxFriendsToShow = 9;
  /// Fires after an attempt to connect, successful or not. Without internet, there is no attempt.
  Signal<> ConnectFlowEnded;

  void Describe(Fields& fields) override;
  /// entry: the entry point reported to analytics if the player connects here.
  void PopulateLeaderboardWithPlayerScore(const LevelLocation& level, int myScore, const std::string& entry);
  void RefreshAfterConnectToFacebook();
  void Clean() { PlayerViewData.clear(); }

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(PlayerViewData.size()); }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(PlayerCell); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  void OnCreate() override;

 private:
  void Connect();
  void AddRanking(const std::vector<SocialPlayerRankingData>& ranking);

  LevelLocation _levelLocation;
  int _myScore = 0;
  std::string _entry;
};
