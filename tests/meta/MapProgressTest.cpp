/*
 * Checks how results of levels move a player along the map and change stars, lives, history and
 * sent events. Most tests record wins with the helpers of PlayerWithMap and then read the progress
 * of the universe. The special nodes follow rules of their own: a gate opens the next world when
 * its levels are beaten or skipped, and a shop opens by stars beside the main path. The last test
 * records results through real level sessions instead, to see the events and the lives.
 */
#include "PlayerWithMap.h"
#include "SentEvents.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/modes/MakeLevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQSessionProfile.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerDataMerge.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/KQAnalyticsEventsResponder.h"
#include "meta/progress/LevelProgressUpdater.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"

namespace {

// Taken from the catalogue, so that the tests keep working when the map gets more nodes.
std::string LastNode() {
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  return catalogue.GetLoader().GetHighestLevelInUniverse(catalogue.GetUniverse().get())->Export();
}

}  // namespace

TEST_F(PlayerWithMap, AWonLevelOpensTheNextNodeOnce) {
  const auto first = Win("main_1_1", 1, 2, 500);
  EXPECT_TRUE(first.WasFirstTimeNextLinearPathNodeUnlocked);
  EXPECT_EQ(first.StarsJustEarned, 2);
  EXPECT_EQ(Progress().HighestNodeUnlocked, NodeLocation("main", 1, "", 2));

  // More stars but fewer points than before. Stars count by their improvement, from 2 to 3, and
  // the node after the level isn't opened again.
  const auto better = Win("main_1_1", 1, 3, 400);
  EXPECT_FALSE(better.WasFirstTimeNextLinearPathNodeUnlocked);
  EXPECT_EQ(better.StarsJustEarned, 1);
  EXPECT_EQ(better.PreviousScore, 500);
  // A worse result earns nothing and takes nothing away, so the total stays at 3.
  EXPECT_EQ(Win("main_1_1", 1, 1).StarsJustEarned, 0);
  EXPECT_EQ(Progress().GetTotalCompletedStars(), 3);
}

TEST_F(PlayerWithMap, AGateLeadsToTheNextWorldWhenItsBossesAreBeaten) {
  Progress().ForceUnlockToLevel(NodeLocation("main", 1, "", 11));
  // The player stands at a gate, which has no number, so the level before it counts.
  EXPECT_EQ(Progress().GetHighestUnlockedLevelNumber(), 10);
  // This level has been removed from the gate.
  Progress().RecordProgress(Node("main_1_11").get(), "boss-0", 3, 100);
  // Winning the same boss twice counts once. Together with the removed level, three results have
  // been recorded, yet the analytics number below stands at the first boss.
  EXPECT_FALSE(Win("main_1_11", 1).WasFirstTimeNextLinearPathNodeUnlocked);
  Win("main_1_11", 1);
  EXPECT_EQ(Progress().GetAnalyticsNumberForHighestAchievedNode(), "10.1");
  EXPECT_EQ(Node("main_1_11")->GetAnalyticsIdForUniqueId(Node("main_1_11")->GetUniqueIds()[1]), "10.2");
  const UniverseProgressModule& module = Player().UniverseProgressModule;
  // Inside a gate the levels open one by one: after the first boss the second is open but not
  // beaten, and the third is closed.
  EXPECT_TRUE(module.HasUnlockedLinearPathLevel(LevelLocation("main_1_11_2")));
  EXPECT_FALSE(module.HasCompletedLinearPathLevel(LevelLocation("main_1_11_2")));
  EXPECT_FALSE(module.HasUnlockedLinearPathLevel(LevelLocation("main_1_11_3")));

  const auto gate = std::dynamic_pointer_cast<GateNodeProfile>(Node("main_1_11"));
  // Skipping stands in for beating the second boss, so the win against the third completes the
  // gate.
  Progress().GetGateProgress(gate.get(), true)->Skip();
  const auto last = Win("main_1_11", 3);
  EXPECT_TRUE(last.WasFirstTimeNextLinearPathNodeUnlocked);
  EXPECT_EQ(Progress().HighestNodeUnlocked, NodeLocation("main", 2, "", 1));
  EXPECT_EQ(Progress().GetGatesCompleted(), 1);

  // Entering a new world shows the portal, moves the truck and offers the next level, all from the
  // result of this one win.
  Services::Need<ClientSessionData>().PrepareAnimationsForLevelCompletion(last, &Progress(), gate.get());
  const MapAnimationData& shown = Services::Need<ClientSessionData>().MapAnimationData;
  EXPECT_TRUE(shown.ShouldShowEnteringPortal && shown.ShouldAnimateTruckMoving && shown.ShowNextLevelPopup);
  EXPECT_EQ(shown.TruckNextLevelLocation, NodeLocation("main", 2, "", 1));
}

TEST_F(PlayerWithMap, ASkippedGateOpensTheWayToo) {
  Progress().ForceUnlockToLevel(NodeLocation("main", 1, "", 11));
  const auto gate = std::dynamic_pointer_cast<GateNodeProfile>(Node("main_1_11"));
  // One skip for each of the gate's three levels.
  for (int i = 0; i < 3; ++i) Progress().GetGateProgress(gate.get(), true)->Skip();
  // Skipping changes the gate's progress without moving the player. This check finds the completed
  // gate and opens the next node.
  Player().UniverseProgressModule.CheckForIncrementUnlocked();
  EXPECT_EQ(Progress().HighestNodeUnlocked, NodeLocation("main", 2, "", 1));
}

TEST_F(PlayerWithMap, TheLastNodeOfAllCountsOnce) {
  const std::string last = LastNode();
  // The last node may be a gate or a single level, so the win goes to the last of its levels.
  const int levels = static_cast<int>(Node(last)->GetUniqueIds().size());
  Progress().ForceUnlockToLevel(NodeLocation(last));
  EXPECT_FALSE(Progress().HasPlayedAllAvailableNodes());
  // No node follows, yet the first win reports an unlocked one, and the second doesn't. This is
  // how finishing the map is noticed once.
  EXPECT_TRUE(Win(last, levels).WasFirstTimeNextLinearPathNodeUnlocked);
  EXPECT_TRUE(Progress().HasPlayedAllAvailableNodes());
  EXPECT_FALSE(Win(last, levels).WasFirstTimeNextLinearPathNodeUnlocked);
}

TEST_F(PlayerWithMap, ANodeThatThisMapLacksIsKeptForTheOneThatHasIt) {
  const auto isAt = [&](NodeLocation highest) {
    Progress().HighestNodeUnlocked = highest;
    Player().UniverseProgressModule.CheckForIncrementUnlocked();
    return Progress().HighestNodeUnlocked->Export();
  };
  // A world that doesn't exist leads back to the last node of the map. If just the node is
  // missing, the player goes to the last one of that world.
  EXPECT_EQ(isAt({"main", 99, "", 4}), LastNode());
  EXPECT_EQ(isAt({"main", 2, "", 99}), "main_2_11");
  // The place in world 99 is farther than the later one in world 2, so it stays remembered.
  EXPECT_EQ(Progress().HighestNodeElsewhere->Export(), "main_99_4");

  // Another device of the player has a newer version with more worlds.
  PlayerData& local = Player().PlayerData();
  const auto remote = local.Copy();
  auto& there = static_cast<SagaMapProgressProfile&>(*remote->UniverseProgresses.At("main"));
  // Builds the same progress as the newer version sees it: there the far node exists and is simply
  // the highest one.
  there.HighestNodeUnlocked = std::exchange(there.HighestNodeElsewhere, std::nullopt);
  EXPECT_TRUE(local.IsEqual(remote.get())) << "or they sync again and again";
  // The remote player is both the base and the server's state, so the merge takes over its
  // progress. The result must still name a node that this map has.
  const auto merged = PlayerDataMerge(&local, remote.get(), remote.get()).Merge();
  EXPECT_EQ(static_cast<SagaMapProgressProfile&>(*merged->UniverseProgresses.At("main")).HighestNodeUnlocked,
            NodeLocation("main_2_11"));

  // This map does have the remembered node, so the player is moved there from main_2_1 and the
  // memory is cleared.
  Progress().HighestNodeElsewhere = NodeLocation("main", 3, "", 2);
  EXPECT_EQ(isAt({"main", 2, "", 1}), "main_3_2") << "the map has grown";
  EXPECT_FALSE(Progress().HighestNodeElsewhere);
}

TEST_F(PlayerWithMap, AShopOpensByStarsAndIsWonInOneRun) {
  const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(Node("main_2_shop_1"));
  Progress().ForceUnlockToLevel(NodeLocation("main", 2, "", 1));
  // Three wins bring 9 stars, which is too few. The fourth raises them to 12 and opens the shop.
  for (const char* level : {"main_2_1", "main_2_2", "main_2_3"}) {
    EXPECT_FALSE(Win(level, 1, 3).UnlockedShop);
    EXPECT_FALSE(Progress().IsShopUnlocked(*shop));
  }
  EXPECT_EQ(Win("main_2_4", 1, 3).UnlockedShop, NodeLocation(shop.get()));
  EXPECT_FALSE(Win("main_2_shop_1", 1).CompletedShop);
  // The count is read from the class and not from the progress of one shop.
  EXPECT_EQ(ShopProgressProfile::NumberOfDefeatedLevels(), 1);
  EXPECT_EQ(Win("main_2_shop_1", 2).CompletedShop, NodeLocation(shop.get()));
  EXPECT_TRUE(Progress().IsShopCompleted(*shop));
  // The 12 stars come from the four levels. The two wins in the shop add none.
  EXPECT_EQ(Progress()
                .GetCompletedStarsFractionInfo(Catalogue.GetManager().GetUniverse()->Worlds[1])
                .GetDisplayFraction(),
            "12/30");
}

TEST_F(PlayerWithMap, ANewPlayerQuitsAfterTheFirstMove) {
  // Events with other names are ignored. The last name is listed to show that it isn't sent, as
  // the player keeps at least four lives.
  const std::vector<std::string> names = {"level_complete", "level_fail",      "level_quit",
                                          "level_ended",    "level_life_used", "level_lives_run-out"};
  KQUniverseManager& manager = Catalogue.GetManager();
  const auto selection = manager.SelectLevel(Node("main_1_1"), "01", manager.BuildMini("01")->Setup);
  const auto level = std::dynamic_pointer_cast<KQSessionProfile>(
      manager.MakeLevelProfile(selection->UniqueIdentifier, selection->Setup));
  // Plays with a new session and a new responder each time. Recording starts after the session has
  // been made, so the returned names come from the result alone.
  const auto play = [&](const GameSummaryUpdate& summary) {
    const auto session = MakeLevelSession(*level, std::make_shared<KQLevelAdditions>(), 1);
    session->AddResponder(std::make_shared<KQAnalyticsEventsResponder>(selection.get()));
    const SentEvents events(names);
    if (summary.HasWon) {
      LevelProgressUpdater::RecordWinLevel(session.get(), summary, *selection);
    } else {
      LevelProgressUpdater::RecordLoseLevel(*session, summary, *selection);
    }
    return events.Keys();
  };
  GameSummaryUpdate quit;
  quit.DidQuit = true;
  EXPECT_EQ(play(quit),
            (std::vector<std::string>{"level_fail", "level_quit", "level_ended", "level_life_used"}));
  const GameHistoryData& history = Account.Player->History.Game;
  // Quitting has a counter of its own and doesn't count as a loss here, although "level_fail" is
  // sent.
  EXPECT_EQ(history.NumberOfLevelQuits, 1);
  EXPECT_EQ(history.NumberOfLevelLosses, 0);
  EXPECT_EQ(history.LastLevelPlayed, "1");
  EXPECT_EQ(Progress().GetAnalyticsNumberForHighestPlayedNode(Account.Player->History.Game), "1");
  LivesModule& lives = Player().LivesModule;
  EXPECT_EQ(lives.GetLives(), 4);
  // Half an hour isn't quite enough for a life. It is there after one more second.
  Now += 1800000;
  lives.CalculateTimeRemaining();
  EXPECT_EQ(lives.GetLives(), 4);
  Now += 1000;
  lives.CalculateTimeRemaining();
  EXPECT_EQ(lives.GetLives(), 5);
  // The call that adds the last life doesn't have to stop the regrowth. After a further one the
  // start time is 0, which means that nothing is growing.
  lives.CalculateTimeRemaining();
  EXPECT_EQ(Account.Player->TimeRegenerationStarted, 0);

  GameSummaryUpdate stuck;
  stuck.HasNoMoveLeft = true;
  EXPECT_EQ(play(stuck), (std::vector<std::string>{"level_fail", "level_ended"}));
  EXPECT_EQ(lives.GetLives(), 5) << "the board was to blame";
  // Leaving the level before the first move costs nothing.
  quit.HasLeftGameBeforePlaying = true;
  play(quit);
  EXPECT_EQ(lives.GetLives(), 5);
  const auto level1 =
      Account.Player->History.Game.GetLevelHistory(selection->Node.get(), LevelLocation("main_1_1_1"));
  // The first quit, the stuck board and the early exit all count as attempts before the win, even
  // though just the first one cost a life.
  EXPECT_EQ(level1->NumberOfLossesBeforeWinning, 3);

  GameSummaryUpdate win;
  win.HasWon = true;
  win.Stars = 2;
  EXPECT_EQ(play(win), (std::vector<std::string>{"level_complete", "level_ended"}));
  // The three failed attempts didn't open anything. The win moves the player to the second node.
  EXPECT_EQ(Progress().HighestNodeUnlocked, NodeLocation("main", 1, "", 2));
}
