#include "MapPlayer.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/StoryMissionService.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "ui/drawer/DrawerView.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"

namespace {

class DeliveryTest : public MapPlayer {
 protected:
  DrawerView& Drawer() const { return *Game->FindComponent<DrawerView>(); }
  bool OpenDeliveries() {
    const NavigationButton* tab = nullptr;
    const bool isThere = RunUntil([&] {
      tab = Drawer().Nav->GetButtonForOption(NavigatorViewOptionKeys::Deliveries);
      return tab && tab->IsRunning();
    });
    // While the tabs change their places, a tap may miss.
    int frame = 0;
    return isThere && RunUntil([&] {
             if (!Drawer().IsOpen() && frame++ % 60 == 0) Tap(*tab->Btn);
             return Drawer().IsOpen();
           });
  }
  /// The player reads what the characters say.
  bool Listen() {
    const auto* talk = DeliveryNarrativeViewManager::Instance();
    if (!RunUntil([&] { return talk->IsActive() && talk->NextButton->IsRunning(); })) return false;
    Tap(*talk->NextButton);
    return RunUntil([&] { return !talk->IsActive(); });
  }
  /// However it ends.
  void PlayALevel() {
    LevelProgressUpdater::SelectNextLevel(nullptr);
    ASSERT_TRUE(StartLevel());
    const Handle<LevelSceneController> level = Scene();
    while (level) {
      ASSERT_TRUE(MakeMove());
      ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
      ASSERT_TRUE(RunUntil([&] {
        Popup* popup = KQPopupAccessor::Instance()->GetActivePopup();
        if (popup && !popup->IsOpening && !IsOnMap()) popup->GoBack();
        return MayPlayerMove() || IsOnMap();
      }));
    }
  }
};

}  // namespace

TEST_F(DeliveryTest, IsAskedForEarnedInALevelAndThankedFor) {
  ASSERT_TRUE(OpenMap());
  // While the player looks at the map.
  PlayerManager& player = *Services::Get<PlayerManager>();
  auto& story = player.PlayerData().StoryMissionSave;
  story.SystemIsAlreadyUnlocked = story.HasSeenFirstMissionStory = true;
  // Leaves only the breakfast.
  story.RecentlySeenMissionStoryIds = {"pier-fireworks", "pier-lighthouse", "hills-picnic", "hills-music",
                                       "hills-letters",  "peak-blanket",    "peak-statue",  "peak-party"};
  ASSERT_TRUE(OpenDeliveries());
  ASSERT_TRUE(Listen());
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  Drawer().Close();

  // One level can't be enough, however it goes: what is done is paid as soon as the map is back.
  MissionLifecycle& missions = *MissionLifecycle::Instance();
  const auto first = missions.GetMissionProgressForMissionUniqueID("pier-breakfast-1");
  ASSERT_TRUE(first);
  const auto longer = std::static_pointer_cast<Mission>(first->MissionData->Copy());
  const auto objective = std::static_pointer_cast<Objective>(longer->Objective->Copy());
  objective->ProgressRequired = 4000;
  longer->Objective = objective;
  first->AttachMission(longer);

  PlayALevel();
  ASSERT_TRUE(ComeToRest());
  const auto task = missions.GetMissionProgressForMissionUniqueID("pier-breakfast-1");
  ASSERT_TRUE(task);
  EXPECT_GT(task->ObjectiveProgress, 0) << "the level's own berries";
  missions.AdvanceObjective("pier-breakfast-1", 4000);
  for (int i = 0; i < 90; ++i) Game->RunFrame();
  ASSERT_TRUE(OpenDeliveries());
  const auto thanks = [] {
    auto* popup = dynamic_cast<DeliveryTaskRewardPopup*>(KQPopupAccessor::Instance()->GetActivePopup());
    return popup && !popup->IsOpening ? popup : nullptr;
  };
  ASSERT_TRUE(RunUntil([&] { return thanks(); }));
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  const int coins = player.PlayerData().CoinBalance;
  Tap(*thanks()->ClaimButton);
  EXPECT_EQ(player.PlayerData().CoinBalance, coins + 20);
  ASSERT_TRUE(Listen());
  EXPECT_EQ(KQStoryMissionService::Instance()->GetActiveChainMission()->IndexOfActiveMission(), 1);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}
