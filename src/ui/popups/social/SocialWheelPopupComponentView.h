#pragma once

#include "engine/widgets/Button.h"
#include "ui/popups/social/SocialPlayerRankView.h"

/// How the player's friends did in a level, with the player among them; or the offer to connect to them.
/// Hidden while the game is connected to no social network.
class SocialWheelPopupComponentView : public Component, public RecyclingListSource {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "SocialWheelPopupComponentView";

  Handle<RecyclingList> Scroller;
  std::shared_ptr<ObjectTemplate> PlayerCell;
  Handle<Button> ConnectOrInviteButton;
  /// Optional: seen with the list.
  Handle<EngineObject> LeaderboardInnerEdge;
  std::vector<SocialPlayerRankViewData> PlayerViewData;
  int MaxFriendsToShow = 9;
  /// After the player was asked to connect, whatever came of it. For the popup around it.
  Signal<> Connected;

  void Describe(Fields& fields) override;
  /// The entry point stands in analytics when the player connects here.
  void PopulateLeaderboardWithPlayerScore(const LevelLocation& level, float myScore,
                                          const std::string& entry);
  void ConnectOrInvite();
  void RefreshAfterConnectToFacebook();
  void Clean() { PlayerViewData.clear(); }

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(PlayerViewData.size()); }
  float GetCellViewSize(RecyclingList& list, int) override { return list.HeightOf(PlayerCell); }
  ListCell* GetCellView(RecyclingList& list, int dataIndex, int cellIndex) override;

 protected:
  void OnCreate() override;

 private:
  void AddRanking(const std::vector<SocialPlayerRankingData>& ranking);

  LevelLocation _levelLocation;
  float _myScore = 0;
  std::string _entry;
};
