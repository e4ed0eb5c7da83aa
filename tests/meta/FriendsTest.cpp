/*
 * Checks what the game shows about the player's friends: their rank in a level, their places on
 * the map, and whether they can be asked for or sent a life. Each test builds friend documents,
 * hands them to ProcessFriendsData and reads the results from the friends manager. A further call
 * replaces the friends of the one before. The clock is the variable Now, in milliseconds, which
 * the last test moves to reach the exact end of the waiting time.
 */
#include <gmock/gmock.h>

#include "FriendDocument.h"
#include "PlayerWithMap.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/social/PlayerFriendsManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

class FriendsTest : public PlayerWithMap {
 protected:
  std::shared_ptr<PlayerData> MakeFriend(const std::string& name, int score,
                                         const char* highest = "main_1_2") {
    return MakeFriendDocument(Player(), name, highest, score);
  }
  /// The ranking as "name score", and "me score is rank" for the player.
  std::vector<std::string> Rank(int score, int most) {
    std::vector<std::string> rows;
    for (const auto& row :
         Friends.GetTopFriendScoresForLevelWithPlayerScore({NodeLocation("main_1_1"), 1}, score, most)) {
      rows.push_back(row.IsCurrentPlayer ? fmt::format("me {} is {}", row.HighScore, row.PlayerRank)
                                         : fmt::format("{} {}", row.PlayerName, row.HighScore));
    }
    return rows;
  }
  PlayerFriendsManager Friends{Player()};
};

TEST_F(FriendsTest, StandInALevelsRankingByTheirScores) {
  // Without friends the player still has a row and is first.
  EXPECT_THAT(Rank(800, 2), ElementsAre("me 800 is 1"));
  Friends.ProcessFriendsData(
      {MakeFriend("C", 500), MakeFriend("A", 900), MakeFriend("B", 700), MakeFriend("D", 0)});
  // Two friends may be listed, so C with 500 is cut off.
  EXPECT_THAT(Rank(800, 2), ElementsAre("A 900", "me 800 is 2", "B 700"));
  // C isn't listed but still counts for the rank: 900, 700 and 500 are better than 100, which
  // makes the player fourth.
  EXPECT_THAT(Rank(100, 2), ElementsAre("A 900", "B 700", "me 100 is 4"));
  // Scores this large exceed the precision of a float.
  Friends.ProcessFriendsData({MakeFriend("A", 20000000), MakeFriend("B", 20000000)});
  // As floats, 20000001 and 20000000 would be equal. The two friends do have equal scores, so the
  // test leaves their order open.
  EXPECT_THAT(Rank(20000001, 5), ElementsAre("me 20000001 is 1", testing::EndsWith(" 20000000"),
                                             testing::EndsWith(" 20000000")));
}

TEST_F(FriendsTest, AreFoundOnTheMap) {
  const auto atGate = MakeFriend("Gate", 1, "main_1_11");
  ASSERT_TRUE(std::dynamic_pointer_cast<GateNodeProfile>(Node("main_1_11")));
  const auto gate = std::make_shared<GateProgressProfile>();
  // With one level of the gate beaten, the friend stands at the second, shown as "gate 2" below.
  gate->NumberOfDefeatedLevels = 1;
  std::dynamic_pointer_cast<SagaMapProgressProfile>(atGate->UniverseProgresses.Get("main"))
      ->LinearProgress.Set("main_1_11", gate);
  Friends.ProcessFriendsData({atGate, MakeFriend("Far", 1, "main_1_9"), MakeFriend("Near", 1, "main_1_3"),
                              MakeFriend("Next", 1, "main_1_3"), MakeFriend("Ahead", 1, "main_2_99")});
  std::vector<std::string> places;
  for (const FriendDataForWorld& who : Friends.GetFriendsInfoForWorldID(1)) {
    places.push_back(fmt::format("{} {}{}", who.FirstName, who.IsAtGate ? "gate " : "", who.DisplayLevel));
  }
  // The rows follow the order of the map, not the order in which the friends were given. Ahead is
  // in the second world and is missing here.
  EXPECT_THAT(places, ElementsAre("Near 3", "Next 3", "Far 9", "Gate gate 2"));
  EXPECT_THAT(Friends.GetFriendsForSagaMapDisplay().Get(NodeLocation("main_1_3")),
              ElementsAre("id-Near", "id-Next"));
  // The node 99 doesn't exist on this map, so the friend is shown at the last node of that world.
  EXPECT_THAT(Friends.GetFriendsForSagaMapDisplay().Get(NodeLocation("main_2_11")), ElementsAre("id-Ahead"))
      << "this friend's version has more levels";
  EXPECT_EQ(Account.Player->History.Social.NumberOfFriendsPlayingTheGame, 5);

  // Each friend's document comes from another user.
  const auto damaged = MakeFriend("Damaged", 1);
  const auto level = std::make_shared<LevelProgressProfile>();
  level->Score = 1;
  std::dynamic_pointer_cast<SagaMapProgressProfile>(damaged->UniverseProgresses.Get("main"))
      ->LinearProgress.Set("main_x_1", level);
  // The location "main_x_1" has no number for its world. This must cost the damaged friend the
  // place on the map but not affect the others.
  Friends.ProcessFriendsData({damaged, MakeFriend("Near", 1, "main_1_3")});
  EXPECT_EQ(Friends.GetFriendsInfoForWorldID(1).size(), 1u);

  Friends.RefreshFriendsData(nullptr);
  EXPECT_THAT(Friends.GetFriendsInfoForWorldID(1), IsEmpty()) << "the account is linked to no network";
}

TEST_F(FriendsTest, CanBeAskedAndSentALifeOnceADay) {
  Friends.ProcessFriendsData({MakeFriend("A", 1)});
  const auto friends = Friends.GetFriendsPlayerMayAskALife();
  ASSERT_EQ(friends.size(), 1u);
  // Somebody who isn't among the friends can't be asked.
  EXPECT_FALSE(Friends.CanPlayerAskOrSendLifeFromFriend(true, "id-X"));
  // The first argument chooses between asking and sending. Asking a friend doesn't use up the life
  // that may be sent to the same friend.
  Friends.MarkListOfFriendsSentOrAskedLifeDateAsNow(true, friends);
  EXPECT_THAT(Friends.GetFriendsPlayerMayAskALife(), IsEmpty());
  EXPECT_EQ(Friends.GetFriendsPlayerMaySendALife().size(), 1u);
  // Exactly one day later is still too early. One more millisecond ends the waiting time.
  Now += TimeUtils::MILLISECONDS_IN_A_DAY;
  EXPECT_THAT(Friends.GetFriendsPlayerMayAskALife(), IsEmpty());
  Now += 1;
  EXPECT_EQ(Friends.GetFriendsPlayerMayAskALife().size(), 1u);
  Friends.MarkListOfFriendsSentOrAskedLifeDateAsNow(true, friends);
  // The noted date now lies in the future. Waiting for it could take as long as the clock was
  // wrong, so such a date doesn't block.
  Now -= 1;
  EXPECT_EQ(Friends.GetFriendsPlayerMayAskALife().size(), 1u) << "the clock was ahead and was set right";
}
