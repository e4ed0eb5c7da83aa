#include "GamePlayer.h"
#include "context/ApplicationContext.h"
#include "engine/EngineFixture.h"
#include "engine/graphics/Graphics.h"
#include "guidance/missions/StoryMissionService.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/ToastOverlayController.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/WorldNavigatorFriendsPanel.h"
#include "ui/map/BadgesHudView.h"
#include "ui/map/BaseNodeButton.h"
#include "ui/map/MainPathNodeButton.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/map/TruckView.h"
#include "ui/popups/rating/RateThisAppPopup.h"
#include "ui/popups/road/EnterLevelPopup.h"

namespace {

class MapSceneTest : public testing::Test, protected GamePlayer {
 protected:
  MapSceneTest() {
    LogControl::AddTarget(Log);
    ClientSessionData::LastPlayedNodeLocationDuringThisSession.reset();
    ClientSessionData::MapAnimationData = {};
  }
  ~MapSceneTest() override { LogControl::RemoveTarget(Log); }

  bool OpenMap() {
    Game->GetScenes().Load(KQConstants::MapSceneName);
    // Popups may come once the scene has done all that it does at its start.
    return RunUntil(
        [&] { return Truck() && IsOnMap() && !KQPopupAccessor::Instance()->IsBlockedFromDisplaying(); });
  }
  TruckView* Truck() const { return Game->FindComponent<TruckView>(); }
  IWorldView& World() const { return *Game->FindComponent<MapSceneController>()->SagaMap->GetWorldView(); }
  static EnterLevelPopup* Entry() {
    return dynamic_cast<EnterLevelPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
  }
  void Tap(const Component& target) {
    const Vec2 place = Camera::Main()->WorldToScreen(target.GetTransform().Position()).XY();
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
      Game->GetInput().PushTouch(0, phase, place);
      Game->RunFrame();
    }
  }
  /// As the end of a level would write it.
  static void Win(const NodeLocation& location, int stars) {
    const auto progress = ApplicationContext::Instance()
                              ->PlayerManager->UniverseProgressModule.GetActiveSagaMapProgressProfile();
    const auto node = UniverseAccessor::GetInstance()->GetManager().GetLoader().GetNodeByIndex(location);
    const auto result = progress->RecordProgress(node.get(), node->GetUniqueIds().front(), stars, 1000);
    ClientSessionData::LastPlayedNodeLocationDuringThisSession = location;
    ClientSessionData::PrepareAnimationsForLevelCompletion(result, progress.get(), node.get());
  }
  /// With as many stars as there are, up to that node.
  static void WinUpTo(int world, int node) {
    const auto progress = ApplicationContext::Instance()
                              ->PlayerManager->UniverseProgressModule.GetActiveSagaMapProgressProfile();
    while (progress->HighestNodeUnlocked->World < world || progress->HighestNodeUnlocked->Node < node) {
      const NodeLocation location = *progress->HighestNodeUnlocked;
      const auto next = UniverseAccessor::GetInstance()->GetManager().GetLoader().GetNodeByIndex(location);
      for (const std::string& level : next->GetUniqueIds()) {
        progress->RecordProgress(next.get(), level, 3, 1000);
      }
    }
  }
  double Now() const { return Game->Time().Now; }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

/// One task is done and waits for its reward.
class FinishedDelivery : public StoryMissionService {
 public:
  bool IsClaimed = false;
  bool SystemIsAlreadyUnlocked() const override { return true; }
  bool HasSeenTutorialStoryMission() const override { return true; }
  bool WillShowClaimReward() const override { return !IsClaimed; }
  void ClaimDeliveryTaskRewards(Action onClaimed) override {
    IsClaimed = true;
    onClaimed();
  }
  bool IsNarrativeShown() const override { return false; }
};

class FiveFriends : public PlayerFriendsManager {
 public:
  FriendsByNode GetFriendsForSagaMapDisplay() const override {
    return {{{"main", 1, "", 3}, {"ann", "bo"}}, {{"main", 2, "", 1}, {"cy", "di", "ed"}}};
  }
  std::vector<FriendDataForWorld> GetFriendsInfoForWorldID(int world) const override {
    if (world != 2) return {{"ann", "<b>Ann", 3, false}, {"bo", "Bo", 3, false}};
    return {};
  }
};

/// Two of them want the same place.
class ThreeEvents : public LiveOpsManager {
 public:
  std::vector<std::string> Opened;
  bool IsOver = false;
  bool HasPendingMessages() const override { return false; }
  void Flush(const std::string&) override {}
  std::vector<BadgeViewData> GetBadges() const override {
    const int64_t later = std::numeric_limits<int64_t>::max() / 2;
    return {{BadgeLocation::TopLeft, "", "race", "ui/coin", false, later},
            {BadgeLocation::TopLeft, "", "late", "ui/coin", false, 0},
            {BadgeLocation::BottomRight, "", "sale", "ui/coin", false, 0}};
  }
  bool IsEventInvalidated(const std::string&) const override { return IsOver; }
  void ShowActiveEventMessage(const std::string& id) override { Opened.push_back(id); }
};

class OneNote : public ToastOverlayController {
 public:
  std::function<void()> OnClosed;
  bool CheckCanShowToast(std::function<void()> onClosed) override {
    OnClosed = std::move(onClosed);
    return true;
  }
  void ClearToastQueue() override {}
};

}  // namespace

TEST_F(MapSceneTest, WhatIsDueAfterALevelComesInPlaceOfTheNextOne) {
  ASSERT_TRUE(OpenMap());
  const NodeLocation first("main", 1, "", 1);
  Win(first, 3);
  ApplicationContext::Instance()->PlayerManager->PlayerData().History.AppRating.PopupShouldTrigger = true;
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  PopupController& popups = *KQPopupAccessor::Instance();
  ASSERT_TRUE(RunUntil([&] { return popups.GetActivePopup(); }));
  EXPECT_TRUE(dynamic_cast<RateThisAppPopup*>(popups.GetActivePopup()));
  popups.GetActivePopup()->Close();
  ASSERT_TRUE(RunUntil([&] { return !popups.IsActive(); }));

  // A finished delivery waits for the note that tells of it.
  FinishedDelivery delivery;
  OneNote note;
  Win({"main", 1, "", 2}, 3);
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  ASSERT_TRUE(RunUntil([&] { return Truck() && Truck()->LastLocation.Node == 2 && note.OnClosed; }));
  for (int i = 0; i < 300; ++i) Game->RunFrame();
  EXPECT_FALSE(delivery.IsClaimed);
  note.OnClosed();
  ASSERT_TRUE(RunUntil([&] { return delivery.IsClaimed && IsOnMap(); }));
  EXPECT_FALSE(popups.IsActive());
}

TEST_F(MapSceneTest, TheFirstShopThatOpensIsShownFromAnyWorld) {
  ASSERT_TRUE(OpenMap());
  WinUpTo(3, 1);
  Component* pointedAt = nullptr;
  TutorialViewManager::IsDue = [&](const std::string&, const std::string& idea) {
    return idea == "shop-intro" && !pointedAt;
  };
  TutorialViewManager::Start = [&](const TutorialTrigger& trigger) {
    pointedAt = trigger.OptionalUiElement;
    return true;
  };
  Win({"main", 3, "", 1}, 3);
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  EXPECT_TRUE(RunUntil([&] { return pointedAt; }));
  TutorialViewManager::IsDue = nullptr;
  TutorialViewManager::Start = nullptr;
  ASSERT_TRUE(dynamic_cast<ShopNodeButton*>(pointedAt));
  EXPECT_EQ(Game->FindComponent<MapSceneController>()->GetCurrentWorldNumber(), 2);
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, ANodeLeadsIntoItsLevelAndTheTruckDrivesOnAfterIt) {
  ASSERT_TRUE(OpenMap());
  const NodeLocation first("main", 1, "", 1), second("main", 1, "", 2);
  Tap(*World().GetButtonForNode(second));
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive()) << "the second node is locked";
  Tap(*World().GetButtonForNode(first));
  ASSERT_TRUE(RunUntil([&] { return Entry() && !Entry()->IsOpening; }));
  Tap(*Entry()->EnterLevelButton);
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));

  Win(first, 3);
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  ASSERT_TRUE(RunUntil([&] { return Truck() && !BaseSceneTransitionController::IsTransitioning(); }));
  const double shown = Now();
  const RectTransform& truck = *Truck()->Placement;
  const Vec2 start = truck.AnchoredPosition();
  Tap(*World().GetButtonForNode(first));
  ASSERT_TRUE(RunUntil([&] { return truck.AnchoredPosition() != start; }));
  EXPECT_NEAR(Now() - shown, 2.0, 0.2);
  Vec2 last = start;
  ASSERT_TRUE(
      RunUntil([&] { return std::exchange(last, truck.AnchoredPosition()) == truck.AnchoredPosition(); }));
  EXPECT_NEAR(Now() - shown, 3.5, 0.25);
  EXPECT_FALSE(KQPopupAccessor::Instance()->IsActive());
  ASSERT_TRUE(RunUntil([&] { return Entry(); }));
  EXPECT_NEAR(Now() - shown, 4.8, 0.3);
  EXPECT_EQ(UniverseAccessor::GetInstance()->GetManager().GetSelector().GetActiveLevelSelection()->Index,
            second);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, AnEventHasItsBadgeUntilItIsOver) {
  ThreeEvents events;
  ASSERT_TRUE(OpenMap());
  const auto badges = Game->FindComponents<BadgeView>();
  ASSERT_EQ(badges.size(), 2u);
  for (BadgeView* badge : badges) Tap(*badge);
  EXPECT_EQ(events.Opened, (std::vector<std::string>{"race", "sale"}));
  events.IsOver = true;
  for (int i = 0; i < 3; ++i) Game->RunFrame();
  EXPECT_FALSE(badges[0]->IsRunning());
  EXPECT_TRUE(badges[1]->IsRunning()) << "it has no time to run out";
}

TEST_F(MapSceneTest, FriendsStandAtTheirNodesAndInTheirWorlds) {
  ASSERT_TRUE(OpenMap());
  FiveFriends friends;
  Game->FindComponent<MapSceneController>()->RefreshFriends();
  const auto& third = dynamic_cast<MainPathNodeButton&>(*World().GetButtonForNode({"main", 1, "", 3}));
  EXPECT_TRUE(third.FriendsContainer->IsActive());
  EXPECT_EQ(third.FrontFriendImage->FacebookId, "ann");
  EXPECT_TRUE(third.SecondFriendFrame->IsActive());
  EXPECT_FALSE(third.ThirdFriendFrame->IsActive());

  Game->FindComponent<DrawerView>()->ChangeWindowViewState(NavigatorViewOptionKeys::Map);
  for (int i = 0; i < 30; ++i) Game->RunFrame();
  // Two in the first world and two in the third one, which is locked.
  EXPECT_EQ(Game->FindComponents<WorldNavigatorFriendsPanelCell>().size(), 4u);
  if (const char* folder = std::getenv("PICTURES")) {
    Game->GetService<Graphics>()->SaveScreenshot(std::filesystem::path(folder) / "friends.png");
  }
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(MapSceneTest, NewProgressIsShownOnceTheDrawerIsClosed) {
  ASSERT_TRUE(OpenMap());
  DrawerView& drawer = *Game->FindComponent<DrawerView>();
  drawer.ChangeWindowViewState(NavigatorViewOptionKeys::Settings);
  WinUpTo(1, 3);
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  EXPECT_EQ(Truck()->LastLocation.Node, 1);
  drawer.Close();
  ASSERT_TRUE(RunUntil([&] { return Truck() && Truck()->LastLocation.Node == 3; }));
  EXPECT_FALSE(World().GetButtonForNode({"main", 1, "", 3})->NodeIsLocked());
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
}

TEST_F(MapSceneTest, TheLastNodeOfAWorldLeadsThroughThePortal) {
  ASSERT_TRUE(OpenMap());
  const auto progress =
      ApplicationContext::Instance()->PlayerManager->UniverseProgressModule.GetActiveSagaMapProgressProfile();
  const auto world = UniverseAccessor::GetInstance()->GetManager().GetUniverse()->GetWorldByNumber(1);
  for (const auto& node : world->Nodes) {
    for (const std::string& level : node->GetUniqueIds()) {
      const auto result = progress->RecordProgress(node.get(), level, 2, 1000);
      ClientSessionData::LastPlayedNodeLocationDuringThisSession = NodeLocation(node.get());
      ClientSessionData::PrepareAnimationsForLevelCompletion(result, progress.get(), node.get());
    }
  }
  ASSERT_EQ(progress->HighestNodeUnlocked->World, 2);
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] {
    const auto* map = Game->FindComponent<MapSceneController>();
    return map && map->GetCurrentWorldNumber() == 2 && Entry();
  }));
  EXPECT_TRUE(World().GetButtonForNode(*progress->HighestNodeUnlocked));
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}
