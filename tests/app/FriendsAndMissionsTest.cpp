#include <gmock/gmock.h>

#include "GamePlayer.h"
#include "LogLines.h"
#include "context/ApplicationContext.h"
#include "engine/graphics/Graphics.h"
#include "guidance/missions/Missions.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/social/SocialService.h"
#include "ui/popups/level/LoseMissionsProgressConfirmationPopup.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"

namespace {

/// Nine friends who are better than the player, who is the fifteenth of all.
class ManyFriends : public PlayerFriendsManager {
 public:
  std::vector<SocialPlayerRankingData> GetTopFriendScoresForLevelWithPlayerScore(
      const LevelLocation&, float score, int maxFriendsToInclude) const override {
    std::vector<SocialPlayerRankingData> ranking;
    for (int i = 0; i < maxFriendsToInclude; ++i)
      ranking.push_back({false, 90000 - i * 1000, "", "Friend <b>" + std::to_string(i), 0});
    ranking.push_back({true, static_cast<int>(score), "", "Me", 15});
    return ranking;
  }
};

struct Network : ISocialService {
  Network() { SocialService::Instance = this; }
  ~Network() override { SocialService::Instance = nullptr; }
  bool IsConnected = false;
  bool WillConnectOrReconnect() const override { return !IsConnected; }
  void Connect(const std::string&, std::function<void()> onEnd) override {
    IsConnected = true;
    onEnd();
  }
};

struct Missions : MissionLifecycle {
  Missions() { Instance = this; }
  ~Missions() override { Instance = nullptr; }
  std::map<std::string, std::shared_ptr<MissionProgress>> Known;
  template <class T>
  T& Add(const std::string& id, const char* text) {
    auto objective = std::make_shared<T>();
    Known[id] = std::make_shared<MissionProgress>(MissionProgress{id, {text, false}, objective});
    return *objective;
  }
  std::shared_ptr<const MissionProgress> GetMissionProgressForMissionUniqueID(
      const std::string& id) const override {
    const auto found = Known.find(id);
    return found == Known.end() ? nullptr : found->second;
  }
};

/// The map, with services that the game hasn't got yet.
class FriendsAndMissionsTest : public testing::Test, protected GamePlayer {
 protected:
  FriendsAndMissionsTest() {
    LogControl::AddTarget(Log);
    Game->GetScenes().Load(KQConstants::MapSceneName);
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
  }
  ~FriendsAndMissionsTest() override {
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, testing::IsEmpty());
  }
  EnterLevelPopup& OpenEntry() {
    const auto node =
        UniverseAccessor::GetInstance()->GetManager().GetLoader().GetNodeByIndex(NodeLocation("main_1_1"));
    Popup* popup = KQPopupAccessor::Show(KQPopupAccessor::GetLevelEnterPopup(
        std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().front()), node, nullptr));
    Run(1);
    return dynamic_cast<EnterLevelPopup&>(*popup);
  }
  void Run(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 30); ++i) Game->RunFrame();
  }
  /// With PICTURES set to a folder, it leaves screenshots there.
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(FriendsAndMissionsTest, FriendsAreSeenOnceThereIsANetwork) {
  EXPECT_FALSE(OpenEntry().SocialWheel->IsRunning()) << "no network, no friends";
  KQPopupAccessor::Instance()->ClosePopup();
  Run(1);

  Network network;
  const ManyFriends friends;
  SocialWheelPopupComponentView* wheel = OpenEntry().SocialWheel.Get();
  EXPECT_TRUE(wheel->ConnectOrInviteButton->CanPress());
  TakePicture("friends-connect");
  network.IsConnected = true;
  wheel->RefreshAfterConnectToFacebook();
  EXPECT_FALSE(wheel->ConnectOrInviteButton->CanPress());
  Run(0.5f);
  TakePicture("friends");
  std::vector<int> ranks;
  for (const auto& row : wheel->PlayerViewData) ranks.push_back(row.DisplayRank);
  EXPECT_THAT(ranks, testing::ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 15));
}

TEST_F(FriendsAndMissionsTest, MissionsTellWhatALossCostsThem) {
  Missions missions;
  missions.Add<BreakElementsObjective>("donuts", "Donuts");
  missions.Add<BreakElementsObjective>("more-donuts", "Donuts");
  missions.Add<BreakElementsObjective>("stars", "Stars");
  auto summary = std::make_shared<MissionsLevelProgressSummary>();
  summary->MissionSnapshotsByProvider["Other"] = {{"stars", 2}};
  summary->MissionSnapshotsByProvider[MissionsLevelProgressSummary::StoryKey] = {
      {"gone", 9}, {"donuts", 3}, {"more-donuts", 4}};
  ContinueGameInput input;
  input.Plus5MovesProduct = StoreManager::GetInstance()->GetExtraMoves(1, {});
  input.MissionsSummary = summary;
  auto* popup = dynamic_cast<LoseMissionsProgressConfirmationPopup*>(
      KQPopupAccessor::OpenWarnLoseMissionProgressPopup(input));
  ASSERT_TRUE(popup);
  Run(1);
  TakePicture("missions");
  std::vector<std::string> lines;
  for (const auto& label : popup->MissionProgressLabels) {
    if (label->IsRunning()) lines.push_back(label->Text);
  }
  EXPECT_THAT(lines, testing::ElementsAre("7 x Donuts", "2 x Stars"));
  EXPECT_TRUE(popup->LayoutsInOrder[2]->IsRunning());
  EXPECT_FALSE(popup->LayoutsInOrder[1]->IsRunning());
}

TEST(MissionDescriptions, AreFoundByWhatTheMissionAsksFor) {
  const auto keyOf = [](std::shared_ptr<Objective> objective) {
    return LoseMissionsProgressConfirmationPopup::MakeDescriptionKey({"", {}, std::move(objective)});
  };
  auto broken = std::make_shared<BreakElementsObjective>();
  EXPECT_EQ(keyOf(broken), "");
  broken->ElementSets = {"element_cell_tile!match_RED", "element_cell_tile!match_BLU"};
  EXPECT_EQ(keyOf(broken), "mission_BREAK_ELEMENTS_popsicles_blue_red");
  broken->ElementSets = {"set;element_cell_rock!layer_0"};
  EXPECT_EQ(keyOf(broken), "mission_BREAK_ELEMENTS_sundaes");
  auto serve = std::make_shared<ServeCustomersObjective>();
  EXPECT_EQ(keyOf(serve), "mission_SERVE_CUSTOMERS_customers");
  serve->Customers = {"Bear Brown"};
  EXPECT_EQ(keyOf(serve), "mission_SERVE_CUSTOMERS_bear");
  auto combos = std::make_shared<FormCombosObjective>();
  combos->ElementSetId = "element_cell_powerup_line-clear";
  combos->ElementSetId2 = "element_cell_powerup_color-clear";
  EXPECT_EQ(keyOf(combos), "mission_FORM_COMBOS_snowcone_missicle");
  auto moves = std::make_shared<FinishLevelWithMovesObjective>();
  moves->ReqMovesLeft = 3;
  EXPECT_EQ(keyOf(moves), "mission_FINISH_LEVEL_WITH_MOVES_X");
}
