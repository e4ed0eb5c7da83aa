/*
 * Drives the developers' cheats and the automated player on the map of a running game. The cheats
 * are called directly on their manager, and their effect is read back from the player's progress,
 * history and map. The automated player is started with Generate and ends through quick taps on
 * its mark or through Stop. It is reached through a static instance, so a test has to end it
 * before the next one begins.
 */
#include <gtest/gtest.h>

#include "DeveloperGame.h"
#include "context/Debugging.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "debug/DebugManager.h"
#include "debug/LazyAiPlayer.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/LivesPopups.h"
#include "services/adapters/LeanplumGameService.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/SettingsWindow.h"
#include "ui/map/MapSceneController.h"

namespace {

class DebugToolsTest : public testing::Test, protected DeveloperGame {
 protected:
  // EXPECT, because the ASSERT macros return from the function and can't be used in a constructor.
  DebugToolsTest() { EXPECT_TRUE(GoToMap()); }
  void SetUp() override {
    if (!DeviceInfo::IsDeveloperBuild) GTEST_SKIP() << "a release has no such tools";
  }
  static SagaMapProgressProfile& Progress() {
    return *Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  }
  static std::string Highest() { return Progress().HighestNodeUnlocked->Export(); }
};

}  // namespace

TEST_F(DebugToolsTest, CheatsLeadAnywhereOnTheMap) {
  DebugManager& cheats = Services::Need<DebugManager>();
  const auto gate = std::dynamic_pointer_cast<GateNodeProfile>(
      Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(NodeLocation("main_1_11")));
  // The cast gives null if the node at main_1_11 isn't a gate, and the steps below need one.
  ASSERT_TRUE(gate);
  GameHistoryData& history = Services::Need<PlayerManager>().PlayerData().History.Game;
  cheats.FailCurrentLevel();
  EXPECT_TRUE(history.LinearHistory.empty()) << "nothing was played";

  cheats.BeatCurrentLevel(2);
  EXPECT_EQ(Highest(), "main_1_2");
  EXPECT_EQ(Progress().GetTotalCompletedStars(), 2);
  cheats.FailCurrentLevel();
  EXPECT_EQ(history.LinearHistory.size(), 1u);

  cheats.UnlockToNextGate();
  EXPECT_EQ(Highest(), "main_1_11");
  // The gate opens after three wins: its count goes 1, 2, 3, and then main_2_1 is the highest
  // node.
  for (int boss = 1; boss <= 3; ++boss) {
    cheats.BeatCurrentLevelFromCheatUIButton(gate, 3);
    EXPECT_EQ(Progress().GetGateProgress(gate.get(), false)->NumberOfDefeatedLevels, boss);
  }
  EXPECT_EQ(Highest(), "main_2_1");
  cheats.RevertToLastGate();
  EXPECT_EQ(Highest(), "main_1_11");
  // With false, the lookup gives null here, which shows that the three wins were forgotten as
  // well.
  EXPECT_FALSE(Progress().GetGateProgress(gate.get(), false));
  cheats.RevertToLastGate();
  EXPECT_EQ(Highest(), "main_1_11") << "the gate itself counts";

  cheats.UnlockToLevel21();
  EXPECT_EQ(Highest(), "main_3_1");
  EXPECT_EQ(Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession,
            NodeLocation("main_3_1"));
  cheats.UnlockAllLevels();
  const std::string last = Highest();
  cheats.UnlockToNextGate();
  EXPECT_EQ(Highest(), last) << "there is no gate after the last node";
  // Worlds are numbered from 1, so the number of the last one equals their count.
  const size_t lastWorld = Services::Need<UniverseAccessor>().GetManager().GetUniverse()->Worlds.size();
  ASSERT_TRUE(RunUntil([&] {
    const auto* map = Game->FindComponent<MapSceneController>();
    return IsOnMap() && map->GetCurrentWorldNumber() == static_cast<int>(lastWorld);
  }));
}

TEST_F(DebugToolsTest, ThreeQuickTapsEndTheAutomatedPlayer) {
  using Debugging = KQConstants::Debugging;
  // Counts 30 frames as a second, taps the mark if the player still exists, and runs one more
  // frame so that the tap takes effect.
  const auto tapAfter = [&](float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 30); ++i) Game->RunFrame();
    if (LazyAiPlayer::Instance()) LazyAiPlayer::Instance()->Mark->Invoke();
    Game->RunFrame();
  };
  const auto& liveOps = Services::Need<LeanplumGameService>();
  const std::string own = liveOps.GetId();
  // The slow pass comes first and leaves the player running, so the quick pass meets the same one
  // and ends it. That is why the own ID is back after the loop.
  for (const bool isQuick : {false, true}) {
    LazyAiPlayer::Generate(*Game);
    const int id = LazyAiPlayer::Instance()->Id;
    // A second call must keep the existing player, which the unchanged Id shows.
    LazyAiPlayer::Generate(*Game);
    EXPECT_EQ(LazyAiPlayer::Instance()->Id, id);
    EXPECT_EQ(liveOps.GetId(), fmt::format("AI-{}_{}", id, own)) << "what it does isn't the developer's";
    // The long wait separates these taps from the last one of the previous pass. From the first to
    // the third tap it then takes 13 + 7 = 20 frames in the quick pass and 13 + 28 = 41 in the
    // slow one.
    tapAfter(1.5f);
    tapAfter(0.4f);
    tapAfter(isQuick ? 0.2f : 0.9f);
    EXPECT_EQ(LazyAiPlayer::Instance() == nullptr, isQuick);
    EXPECT_EQ(Debugging::Debug_PlayOption == Debugging::Debug_PlayOptions::Player, isQuick);
  }
  EXPECT_EQ(liveOps.GetId(), own);
}

TEST_F(DebugToolsTest, TheAutomatedPlayerBuysCoinsForNewLives) {
  // The purchase of coins needs the store, so the player isn't started before it is connected.
  ASSERT_TRUE(RunUntil([] { return StoreManager::IsConnectedToIAPProvider(); }));
  PlayerManager& player = Services::Need<PlayerManager>();
  // With neither coins nor lives, the player has to buy coins before it can pay for lives.
  player.WalletModule.SetCoins(0);
  player.PlayerData().Lives = 0;
  LivesPopups::OpenBuyMoreLivesPopup(SpendCoinEntryPointOptions::Map);
  LazyAiPlayer::Generate(*Game);
  EXPECT_TRUE(RunUntil([&] { return player.LivesModule.GetLives() == LivesModule::GenerationMax; }));
  LazyAiPlayer::Stop();
}

TEST_F(DebugToolsTest, TheSettingsForceDebugFeaturesOffAndOnAgain) {
  Game->FindComponent<DrawerView>()->ChangeWindowViewState(NavigatorViewOptionKeys::Settings);
  // Gives the drawer time to show the settings; the button has to be running before it is invoked.
  for (int i = 0; i < 60; ++i) Game->RunFrame();
  const Handle<Button> button = Game->FindComponent<SettingsWindow>()->DebugButton;
  ASSERT_TRUE(button && button->IsRunning());
  button->Invoke();
  EXPECT_FALSE(DeviceInfo::ShowDebug());
  // The second press also leaves the debug features on for the tests that follow.
  button->Invoke();
  EXPECT_TRUE(DeviceInfo::ShowDebug());
}
