#include "GamePlayer.h"
#include "context/ApplicationContext.h"
#include "engine/EngineFixture.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "ui/map/BaseNodeButton.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/TruckView.h"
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
    return RunUntil([&] { return Truck() && IsOnMap(); });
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
  double Now() const { return Game->Time().Now; }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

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
