#pragma once

#include "ui/popups/social/SocialPlayerRankView.h"
#include "ui/social/FacebookButtonRig.h"

/// How the player's friends did in a level, with the player among them; or the offer to connect to them.
class SocialWheelPopupComponentView : public Component, public RecyclingListSource {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "SocialWheelPopupComponentView";

  Handle<RecyclingList> Scroller;
  std::shared_ptr<ObjectTemplate> PlayerCell;
  Handle<FacebookButtonRig> ConnectOrInviteButton;
  /// Optional: seen with the list.
  Handle<EngineObject> LeaderboardInnerEdge;
  std::vector<SocialPlayerRankViewData> PlayerViewData;
  int MaxFriendsToShow = 9;
  /// After the player was asked to connect, whatever came of it. For the popup around it.
  Signal<> Connected;

  void Describe(Fields& fields) override;
  /// The entry point stands in analytics when the player connects here.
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
