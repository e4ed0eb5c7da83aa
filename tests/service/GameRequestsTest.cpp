/*
 * Checks the leaderboard and the achievements that the service keeps for players. Store sends a
 * whole player document, from which the service counts the stars itself, and Leaderboard turns the
 * answer into lines in the order of the scores. Names depend on who asks: players of the same
 * circle see each other's own names, others see the name that GameSignIn returns.
 */
#include "RequestsTest.h"

class GameRequestsTest : public RequestsTest {
 protected:
  // The results are pasted in as members of a JSON object, and the whole document travels as text
  // inside playerData.
  void Store(const std::string& user, const std::string& results) {
    const std::string document = R"({"gameSparksId": ")" + user +
                                 R"(", "UniverseProgresses": {"main": {"NodeProgressProfiles": {)" + results +
                                 "}}}}";
    Ask(user, "UpdatePlayerEvent", {{"force", "True"}, {"playerData", DataMap{{"object", document}}}});
  }
  /// "name: stars" of each player in the leaderboard.
  std::vector<std::string> Leaderboard(const std::string& user) {
    std::vector<std::string> lines;
    const DataMap answer = Ask(user, "GameLeaderboard");
    for (const AnyValue& score : *FindIn<AnyValue::List>(answer, "scores")) {
      const auto& said = *score.As<DataMap>();
      lines.push_back(TextIn(said, "name") + ": " + std::to_string(*FindIn<int64_t>(said, "points")));
    }
    return lines;
  }

  const std::string Ann = AddAccount("ann"), Bob = AddAccount("bob");
};

TEST_F(GameRequestsTest, TheLeaderboardCountsTheStarsOfStoredDocuments) {
  Store(Ann, R"("main_1_1": {"NumberOfStars": 3}, "main_1_2": {"NumberOfStars": 1}, "gate": {"Level": 9})");
  // A level counts three stars at most: Bob's 900 become 3, and 2 more make 5. Ann has 3 + 1 = 4,
  // because her gate has no stars.
  Store(Bob, R"("main_1_1": {"NumberOfStars": 900}, "main_1_2": {"NumberOfStars": 2})");
  const std::string ann = TextIn(Ask(Ann, "GameSignIn"), "name"),
                    bob = TextIn(Ask(Bob, "GameSignIn"), "name");
  for (const std::string& user : {Ann, Bob}) {
    // The claimed million gives no error but changes no total, neither that of the sender nor that
    // of Bob, whom both requests name.
    EXPECT_EQ(ErrorOf(user, "GameScore", {{"points", 1'000'000}, {"user", Bob}}), "");
  }
  EXPECT_THAT(Leaderboard(Ann), testing::ElementsAre(bob + ": 5", ann + ": 4"));
  Store(Ann, R"("main_1_1": {"NumberOfStars": 3}, "main_1_2": {"NumberOfStars": 3})");
  EXPECT_THAT(Leaderboard(Ann), testing::ElementsAre(ann + ": 6", bob + ": 5"));
}

TEST_F(GameRequestsTest, TheLeaderboardNamesOnlyFriends) {
  const std::string cleo = AddAccount("cleo");
  for (const auto& [user, circle] : {std::pair(Ann, "one"), {Bob, "one"}, {cleo, "two"}}) {
    Data.Run("INSERT INTO SocialPeople (Id, Name, Circle) VALUES (?, ?, ?)", user, user, circle);
    Data.Run("UPDATE Accounts SET SocialId = Id WHERE Id = ?", user);
    Ask(user, "GameScore");
  }
  const std::string stranger = TextIn(Ask(cleo, "GameSignIn"), "name");
  EXPECT_THAT(Leaderboard(Ann), testing::UnorderedElementsAre("ann: 0", "bob: 0", stranger + ": 0"));
  EXPECT_THAT(Leaderboard(cleo), testing::Contains("cleo: 0"));
  EXPECT_THAT(Leaderboard(cleo), testing::Not(testing::Contains("ann: 0")));
}

TEST_F(GameRequestsTest, PlayersHaveTheirOwnAchievements) {
  const auto report = [this](const std::string& id, int percent) {
    return ErrorOf(Ann, "GameProgress", {{"achievement", id}, {"percent", percent}});
  };
  EXPECT_EQ(report("gate-1", 100), "");
  // A lower percentage is no error either, but the 100 stays.
  EXPECT_EQ(report("gate-1", 50), "");
  // Together with gate-1 these are 201 achievements. Only 100 are kept, and the first one must be
  // among them.
  for (int i = 0; i < 200; ++i) report("invented " + std::to_string(i), 1);
  const DataMap own = Ask(Ann, "GameAchievements"), others = Ask(Bob, "GameAchievements");
  const auto& earned = *FindIn<AnyValue::List>(own, "achievements");
  EXPECT_EQ(earned.size(), 100u);
  EXPECT_EQ(*FindIn<int64_t>(*earned[0].As<DataMap>(), "percent"), 100);
  EXPECT_TRUE(FindIn<AnyValue::List>(others, "achievements")->empty());
}
