/*
 * Tests the player document through its whole life: reading it from JSON, copying it, comparing it
 * and merging it. Reading has to survive null, damaged and unknown members, and writing has to
 * give them back where they can be kept. Comparison decides whether a document needs saving, so it
 * must ignore bookkeeping but notice progress. The merge tests fill a local, a cached and a remote
 * document; what differs between local and cached is the device's own change, which is carried
 * over to the remote state. The last test runs that merge in turns for two devices against one
 * server document.
 */
#include "meta/player/PlayerData.h"

#include <gtest/gtest.h>

#include "framework/core/JsonPatch.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/player/PlayerDataMerge.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/RewardIds.h"

namespace {

// This writes to the document even when a test only wants to read: a missing or null "main" entry
// is created, and Initialize runs on each call. The cast is unchecked, so "main" must hold a
// SagaMapProgressProfile or a class derived from it.
SagaMapProgressProfile& MainOf(PlayerData& data) {
  auto& progress = data.UniverseProgresses["main"];
  if (!progress) progress = std::make_shared<SagaMapProgressProfile>();
  progress->Initialize("main");
  return static_cast<SagaMapProgressProfile&>(*progress);
}

std::shared_ptr<LevelProgressProfile> Level(int stars, int score) {
  auto level = std::make_shared<LevelProgressProfile>();
  level->NumberOfStars = stars;
  level->Score = score;
  return level;
}

FacebookGiftData Gift(const char* id) {
  FacebookGiftData gift;
  gift.id = id;
  return gift;
}

/// The documents on the device, after the last synchronisation, and on the server.
struct Sides {
  PlayerData Local, Cached, Remote;
  // Each call merges the present state of the three documents, so a test can change one side and
  // merge again.
  std::shared_ptr<PlayerData> Merge() const { return PlayerDataMerge(&Local, &Cached, &Remote).Merge(); }
};

}  // namespace

TEST(PlayerData, StaysTheSameWhenItIsStoredAndReadBack) {
  // The converters are registered before reading because the text contains objects whose class is
  // given by ClassId.
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  // The text must be exactly what the serializer writes, including the order of members, since it
  // is compared as a string. A new member that is always written therefore has to be added here at
  // its place. Some lists are short or hold null on purpose, such as the gate with one played
  // level of three, to show that reading doesn't fill or trim them.
  const char* stored =
      R"({"SchemaVersion":7,"Revision":3,"LastTransactions":{"pad":"t1"},"LastTransaction":"t1",)"
      R"("RunShares":{"pad":[1,5,"booster",-2]},)"
      R"("DisplayName":"Ann","gameSparksId":"gs1","facebookId":"","QuillbayId":"q",)"
      R"("CoinBalance":50,"BoosterInventory":{"booster_tile-pop":2},)"
      R"("TimedRewardInventory":{"ActiveTimedRewards":{"lives_unrestricted":)"
      R"({"RewardId":"lives_unrestricted","TimeWhenRewardEnds":1750000000000}}},)"
      R"("DiamondFragmentInventory":{"Amount":1,"HasOpenedADiamondBoxAtLeastOnce":true,)"
      R"("LifeTimeTotalFragments":3},"UnclaimedBoxes":[{"Id":"b1","Type":"mystery_gold","Rewards":)"
      R"([{"Id":"coin","Amount":5}]}],"ClaimedBoxes":{"{\"coin\":5,\"booster\":1}":{"b2":1,"b3":2}},)"
      R"("CreationTime":0,"Lives":4,"TimeRegenerationStarted":1700000000000,)"
      R"("LivesHistory":[{"Timestamp":1700000000000,"NewValue":4,"DeltaValue":-1,"Source":"lost"}],)"
      R"("AcceptedGifts":{"{\"lives_unrestricted\":0}":{"g0":1}},)"
      R"("TimeLastOfferedSendLives":0,"VideoAdsData":{"QuantityOfVideoAdsAllowed":5,)"
      R"("TimeVideoAdRegenerationStarted":0},"UniverseProgresses":{"main":)"
      R"({"ClassId":"progress_universe_saga","UniverseKey":"main",)"
      R"("HighestNodeUnlocked":{"Level":3,"World":1,"Universe":"main","Path":""},"NodeProgressProfiles":)"
      R"({"main_1_2":{"ClassId":"progress_node_level","Score":900,"NumberOfStars":3},)"
      R"("main_1_11":{"ClassId":"progress_node_gate","NumberOfDefeatedLevels":1,"NumberOfSkippedLevels":0,)"
      R"("LevelProgressInLocationOrder":[{"ClassId":"progress_node_level","Score":5,"NumberOfStars":1},)"
      R"(null,null]}},"ShopProgress":{"main_2_shop_1":{"ClassId":"progress_node_shop","Completed":true}}}},)"
      R"("TutorialProgress":{"swap":true},"OtherTutorialProgressData":)"
      R"({"ProgressGroupedByConceptForEachLevel":{"rock":{"main_1_2_1":true}}},)"
      R"("Inbox":[{"type":"AskForLives","id":"g1","from":"Bo","fromId":"fb2"}],)"
      R"("SentLifeDateByFriendID":{"fb2":1},"AskLifeDateByFriendID":{},)"
      R"("HasPlayerReceivedFacebookConnectionBonus":false,"FacebookExtended":{"Data":{"id":"fb1"}},)"
      R"("History":{"OriginalVersion":"","PreviousGamesparksId":"","Social":)"
      R"({"NumberOfFriendsPlayingTheGame":0,"NumberOfInviteClicks":0,"LifetimeSuccessfullShares":0,)"
      R"("UniqueFriendsHaveAcceptedLivesFrom":[],"LifetimeAcceptedLives":0,)"
      R"("UniqueFriendsHaveReceivedLivesFrom":[],"LifetimeReceivedLives":0,)"
      R"("UniqueFriendsHaveRequestedLivesTo":[],"LifetimeRequestedLives":0,)"
      R"("UniqueFriendsSentLivesTo":["fb2"],"LifetimeSentLives":1},"Game":{"NumberOfLevelWins":2,)"
      R"("NumbersOfTimesRanOutOfMoves":0,"NumberOfLevelLosses":1,"NumberOfLevelQuits":0,)"
      R"("NumberOfLevelStarts":3,"NumberOfOutOfLives":0,"NumberOfSuspiciousLives":0,)"
      R"("LastLevelPlayed":"2","LastModePlayed":"","LinearHistory":{"main_1_2":)"
      R"({"ClassId":"LevelNodeHistoryData","Level":{"NumberOfLossesBeforeWinning":1}},"main_1_11":)"
      R"({"ClassId":"GateHistoryData","Levels":[{"NumberOfLossesBeforeWinning":0}]}},"NonLinearHistory":)"
      R"({"main_2_shop_1":{"ClassId":"ShopHistoryData","Levels":[]}}},"Spend":)"
      R"({"NumberOfMysteryBoxesCollected":0,"NumberOfRewardsPurchased":{}},"Purchase":)"
      R"({"NumberOfCoinIAPPackagesPurchased":0,"TimeOfLastCoinInAppPurchase":0,"NumberOfCoinsPurchased":0,)"
      R"("HighestDollarPurchased":4.99,"PurchaseList":[],"CompletedTransactionIds":[],)"
      R"("PendingTransactions":[{"TransactionId":"i1","Timestamp":1}],"Deliveries":{}},"AppRating":)"
      R"({"PopupShouldTrigger":false,"RatingGiven":0,"Source":""}},"GDPR":{"ActiveClaimCode":""},)"
      R"("MissionSave":{"ProgressesByCategory":{},"NumberOfMissionsCompleted":0},"StoryMissionSave":)"
      R"({"SystemIsAlreadyUnlocked":false,"StoryMissionsStarted":0,"StoryMissionsSuccessfullyCompleted":0,)"
      R"("StoryMissionsEndedButNotCompleted":0,"NumberOfTotalTimerExtensions":0,)"
      R"("HasSeenFirstMissionStory":false,"RecentlySeenMissionStoryIds":[],"NoRepeatMissionStoryIds":[],)"
      R"("CompletedAttemptIds":[],"NumberOfListRefreshes":0,"Payments":{}},"LiveOpsData":{"ActiveEvents":{"e1":)"
      R"({"ClassId":"LiveOpsEventData","UniqueId":"0a","Key":"a_e1","PersonalStartTime":5,)"
      R"("OverrideEndTime":0,"HasTakenReward":false,"IsOnlyRun":false}},"InvalidatedUniqueIds":[],"InvalidatedEventIds":[],"SeenKeys":[],"Payments":{}}})";
  const auto data = JsonHelper::DeserializeObject<PlayerData>(stored);
  ASSERT_TRUE(data);
  EXPECT_EQ(JsonHelper::SerializeObject(*data), stored);

  // Null is tried both for members of the document and for an entry inside a map, as "main" shows.
  // Each has to end as the default value, or the comparison with a fresh document fails.
  const auto other = JsonHelper::DeserializeObject<PlayerData>(
      R"({"BoosterInventory":null,"History":null,"VideoAdsData":null,"UniverseProgresses":{"main":null}})");
  ASSERT_TRUE(other);
  EXPECT_TRUE(other->IsEqual(PlayerData().Copy().get())) << "what is null is as if it weren't there";
}

TEST(PlayerData, ACopyKeepsItsLevelsWhateverHappensToTheOriginal) {
  PlayerData data;
  auto& way = MainOf(data).LinearProgress;
  way = {{"main_1_1", Level(1, 5)}, {"main_1_2", Level(2, 7)}, {"main_1_3", Level(3, 9)}};
  // The reference is obtained before the copy and used for writing after it.
  const auto held = std::static_pointer_cast<LevelProgressProfile>(way.Get("main_1_1"));
  // The copy has to be separate right down to the level records. Sharing them would let the write
  // through the held pointer change both documents, and the comparison after it would find no
  // difference.
  const auto copy = data.Copy();
  EXPECT_TRUE(data.IsEqual(copy.get()));
  held->Score = 6;
  EXPECT_FALSE(data.IsEqual(copy.get())) << "or it would never be saved";
  // Changes to the map itself are tested apart from changes to a record: removing and adding keys
  // here must leave the copy with its three original keys.
  way.Remove("main_1_2");
  way.Set("main_1_4", Level(1, 1));
  EXPECT_EQ(way.Keys(), (std::vector<std::string>{"main_1_1", "main_1_3", "main_1_4"}));
  const auto& kept = MainOf(*copy).LinearProgress;
  EXPECT_EQ(kept.Keys(), (std::vector<std::string>{"main_1_1", "main_1_2", "main_1_3"}));
  EXPECT_TRUE(kept.Find("main_1_1")->IsEqual(Level(1, 5).get()));
  // The generic comparison by described members has to agree with IsEqual about both a changed and
  // an unchanged document.
  EXPECT_FALSE(DescribedValues::AreEqual(data, *copy));
  EXPECT_TRUE(DescribedValues::AreEqual(data, *data.Copy()));
}

TEST(PlayerData, OneBadMemberCostsNoOther) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  std::string problem;
  // Each member is damaged in a different way. A number written as text is still read, so "5000"
  // becomes 5000. An unreadable count stays in its map as 0, while an unreadable box or level is
  // left out. The readable neighbours, b and main_1_2, must survive, and the problem is reported
  // through the last argument.
  const auto data = JsonHelper::DeserializeObject<PlayerData>(
      R"({"CoinBalance":"5000","BoosterInventory":{"a":"many","b":2},"Inbox":7,"Lives":[],"UnclaimedBoxes":[3],)"
      R"("UniverseProgresses":{"main":{"ClassId":"progress_universe_saga","NodeProgressProfiles":)"
      R"({"main_1_1":"won","main_1_2":{"ClassId":"progress_node_level","NumberOfStars":3}}}}})",
      &problem);
  ASSERT_TRUE(data);
  EXPECT_NE(problem, "");
  EXPECT_EQ(data->CoinBalance, 5000);
  EXPECT_EQ(WriteJson(data->BoosterInventory), R"({"a":0,"b":2})");
  EXPECT_TRUE(data->UnclaimedBoxes.empty());
  const auto& way = MainOf(*data).LinearProgress;
  EXPECT_EQ(way.Keys(), std::vector<std::string>{"main_1_2"});
}

TEST(PlayerData, KeepsDataOfNewerVersions) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  // The universe and the node both name a class that this version doesn't know, and unknown
  // members appear at the top, inside GDPR, in the universe and in the level.
  const char* newer =
      R"({"CoinBalance":5,"UniverseProgresses":{"main":{"ClassId":"progress_universe_round","UniverseKey":"main",)"
      R"("HighestNodeUnlocked":{"Level":3,"World":9,"Universe":"main","Path":""},"NodeProgressProfiles":)"
      R"({"main_1_1":{"ClassId":"progress_node_race","NumberOfStars":3,"Medals":[1,{"Of":"gold"}]}},"Laps":2}},)"
      R"("GDPR":{"Consent":true},"Pets":{"cat":1.5}})";
  const auto read = JsonHelper::DeserializeObject<PlayerData>(newer);
  ASSERT_TRUE(read);
  // Known members of an unknown universe class must still be readable, and MainOf relies on such
  // an object being a SagaMapProgressProfile.
  EXPECT_EQ(MainOf(*read).HighestNodeUnlocked->World, 9);
  // The game always saves a copy.
  const AnyValue written = ParseJson(JsonHelper::SerializeObject(*read->Copy()));
  // Follows the keys down through nested maps. Once a key is missing or a value is no map, the
  // pointer stays null for the remaining keys and the answer is "nothing".
  const auto at = [&](std::initializer_list<const char*> path) {
    const AnyValue* value = &written;
    for (const char* key : path) {
      const auto* map = value ? value->As<AnyValue::Map>() : nullptr;
      value = map ? map->Find(key) : nullptr;
    }
    return value ? WriteJson(*value) : "nothing";
  };
  EXPECT_EQ(at({"Pets"}), R"({"cat":1.5})");
  EXPECT_EQ(at({"GDPR", "Consent"}), "true");
  EXPECT_EQ(at({"UniverseProgresses", "main", "ClassId"}), R"("progress_universe_round")");
  EXPECT_EQ(at({"UniverseProgresses", "main", "Laps"}), "2");
  // The level keeps its unknown class name and its Medals, but gains "Score":0, because known
  // members are written even if they were absent from the text.
  EXPECT_EQ(at({"UniverseProgresses", "main", "NodeProgressProfiles", "main_1_1"}),
            R"({"ClassId":"progress_node_race","Score":0,"NumberOfStars":3,"Medals":[1,{"Of":"gold"}]})");
}

TEST(PlayerData, IgnoresChangesThatNeedNoSaving) {
  PlayerData data;
  data.Inbox = {Gift("a"), Gift("b")};
  data.BoosterInventory = {{"x", 1}, {"y", 2}};
  MainOf(data).LinearProgress.Set("main_1_1", Level(1, 5));
  // Applies the change to a copy and compares that with the untouched original. This works only as
  // long as a copy shares nothing with its source, which the level changes at the end check as
  // well.
  const auto isChangedBy = [&](const std::function<void(PlayerData&)>& change) {
    const auto changed = data.Copy();
    change(*changed);
    return !data.IsEqual(changed.get());
  };
  // None of these is worth a save: revision and transaction marks, QuillbayId, the counter of
  // suspicious lives, and the mere order of gifts or boosters.
  EXPECT_FALSE(isChangedBy([](PlayerData& data) {
    data.Revision = 9;
    data.LastTransactions.Set("pad", "t");
    data.QuillbayId = "q";
    data.Inbox = {Gift("b"), Gift("a")};
    data.BoosterInventory = {{"y", 2}, {"x", 1}};
    data.History.Game.NumberOfSuspiciousLives = 1;
  }));
  // An id that was never set differs from one that is set but empty.
  EXPECT_TRUE(isChangedBy([](PlayerData& data) { data.facebookId = ""; }));
  EXPECT_TRUE(isChangedBy([](PlayerData& data) { data.LivesHistory.emplace_back(); }));
  EXPECT_TRUE(isChangedBy([](PlayerData& data) { data.BoosterInventory.Set("x", 2); }));
  EXPECT_TRUE(isChangedBy([](PlayerData& data) { data.Lives = 1; }));
  // If the copy shared its records with the original, this would change both.
  EXPECT_TRUE(
      isChangedBy([](PlayerData& data) { MainOf(data).LinearProgress.Set("main_1_1", Level(2, 5)); }));
  // Unlike the change before it, this one writes into the existing level record instead of
  // replacing it, so it also fails if copies share records.
  EXPECT_TRUE(isChangedBy([](PlayerData& data) {
    static_cast<LevelProgressProfile&>(*MainOf(data).LinearProgress.Get("main_1_1")).Score = 6;
  }));
  EXPECT_FALSE(data.IsEqual(nullptr));
}

TEST(PlayerDataMerge, KeepsTheChangesOfBothSides) {
  Sides sides;
  // The tuple holds references, so these names stand for the members of sides and assigning to
  // them changes what is merged. The const applies to the tuple alone.
  const auto [local, cached, remote] = std::tie(sides.Local, sides.Cached, sides.Remote);
  // The result is the remote balance plus what the device earned since the last synchronisation:
  // 90 + (120 - 100) = 110. Boosters follow the same rule, so "a" becomes 4 + (3 - 1) = 6.
  local.CoinBalance = 120, cached.CoinBalance = 100, remote.CoinBalance = 90;
  // The remote document has no id and the device hasn't changed its own, yet the id must not be
  // lost.
  local.facebookId = cached.facebookId = "fb1";
  local.BoosterInventory = {{"a", 3}, {"new", 2}};
  cached.BoosterInventory = {{"a", 1}};
  remote.BoosterInventory = {{"a", 4}, {"b", 5}};
  local.TutorialProgress = {{"mine", true}, {"theirs", false}};
  // "cleared" is in the cached and the remote document but no longer in the local one, so the
  // device has removed it and it must not return. For "theirs", true on the server wins over false
  // on the device.
  cached.TutorialProgress = {{"cleared", true}};
  remote.TutorialProgress = {{"theirs", true}, {"cleared", true}};
  local.Inbox = {Gift("new"), Gift("old")};
  cached.Inbox = {Gift("old"), Gift("used")};
  // "used" was consumed on the device, and both of its remote copies have to go. The remaining
  // remote gifts keep their order, and the new local one follows them.
  remote.Inbox = {Gift("used"), Gift("old"), Gift("arrived"), Gift("used")};
  const auto box = [](const char* id) {
    auto box = std::make_shared<MysteryBoxRewardResult>();
    box->Id = id;
    return box;
  };
  local.UnclaimedBoxes = {box("won")};
  cached.UnclaimedBoxes = {box("claimed")};
  remote.UnclaimedBoxes = {box("claimed"), box("theirs")};
  // For "both" the later date wins, 5 over 4. "gone" is unchanged on the device since the last
  // synchronisation but missing on the server, so it was removed there. "new" was never
  // synchronised and is kept.
  local.SentLifeDateByFriendID = {{"both", 5}, {"gone", 1}, {"new", 2}};
  cached.SentLifeDateByFriendID = {{"gone", 1}};
  remote.SentLifeDateByFriendID = {{"both", 4}};

  local.TimedRewardInventory.ActiveTimedRewards.Set(
      "lives_unrestricted", TimedReward("lives_unrestricted", TimedReward::WithoutEnd));

  const auto merged = sides.Merge();
  EXPECT_TRUE(merged->TimedRewardInventory.ActiveTimedRewards.Contains("lives_unrestricted"));
  EXPECT_EQ(merged->CoinBalance, 110);
  EXPECT_EQ(merged->facebookId, "fb1");
  using Counts = OrderedMap<std::string, int32_t>;
  // Boosters are compared without regard to order, whereas the JSON comparison of the tutorials
  // also fixes the order of the keys.
  EXPECT_TRUE(PlayerDataExtensions::DictionariesAreEqual(merged->BoosterInventory,
                                                         Counts{{"a", 6}, {"b", 5}, {"new", 2}}));
  EXPECT_EQ(WriteJson(merged->TutorialProgress), R"({"theirs":true,"mine":true})");
  ASSERT_EQ(merged->Inbox.size(), 3u);
  EXPECT_EQ(merged->Inbox[0].id, "old");
  EXPECT_EQ(merged->Inbox[1].id, "arrived");
  EXPECT_EQ(merged->Inbox[2].id, "new");
  ASSERT_EQ(merged->UnclaimedBoxes.size(), 2u);
  EXPECT_EQ(merged->UnclaimedBoxes[0]->Id, "theirs");
  EXPECT_EQ(merged->UnclaimedBoxes[1]->Id, "won");
  EXPECT_EQ(WriteJson(merged->SentLifeDateByFriendID), R"({"both":5,"new":2})");
  // A missing cached document is refused, since without it the device's own changes can't be told
  // from old state.
  EXPECT_THROW(PlayerDataMerge(&local, nullptr, &remote), std::invalid_argument);
}

TEST(PlayerDataMerge, KeepsDataOfNewerVersions) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  const auto newer = JsonHelper::DeserializeObject<PlayerData>(
      R"({"Pets":1,"TimedRewardInventory":{"Pets":1},"StoryMissionSave":{"Pets":1},"VideoAdsData":{"Pets":1},)"
      R"("LiveOpsData":{"Pets":1},"History":{"Spend":{"Pets":1},"Social":{"Pets":1},"Purchase":{"Pets":1},)"
      R"("Game":{"LinearHistory":{"main_1_2":{"ClassId":"LevelNodeHistoryData","Pets":1,"Level":{"Pets":1}},)"
      R"("main_1_3":{"ClassId":"RaceHistoryData","Pets":1}}}}})");
  Sides sides;
  sides.Local.CoinBalance = 5;
  sides.Remote = *newer;
  const auto changes = [&] {
    // The patch lists each difference between the newer document and the merged one. Finding the
    // coin balance alone proves that the unknown members came through at each depth, without
    // checking them one by one.
    return JsonPatch::Make(JsonHelper::SerializeObject(*newer), JsonHelper::SerializeObject(*sides.Merge()));
  };
  EXPECT_EQ(changes(), R"([{"op":"replace","path":"/CoinBalance","value":5}])");
  // Now the newer data is on the device and the server knows nothing of it, so the unknown members
  // must come from the local side.
  Sides returned;
  returned.Local = *newer;
  returned.Remote.CoinBalance = 5;
  EXPECT_EQ(
      JsonPatch::Make(JsonHelper::SerializeObject(*newer), JsonHelper::SerializeObject(*returned.Merge())),
      R"([{"op":"replace","path":"/CoinBalance","value":5}])")
      << "returned to this version";
}

TEST(PlayerDataMerge, ReplaysTheLivesThatWereLostAndWonOnTheDevice) {
  Sides sides;
  sides.Cached.LivesHistory = {{5, 4, -1, "lost"}};
  // The entry at time 5 is already in the cached history and isn't applied again. The loss at 10
  // is new and turns the remote 3 lives into 2. The regenerated life at 11 isn't replayed: it
  // neither raises the result to 3 nor enters the history.
  sides.Local.LivesHistory = {{5, 4, -1, "lost"}, {10, 3, -1, "lost"}, {11, 4, 1, "regenerated"}};
  sides.Remote.Lives = 3;
  auto merged = sides.Merge();
  EXPECT_EQ(merged->Lives, 2);
  ASSERT_EQ(merged->LivesHistory.size(), 1u);
  EXPECT_EQ(merged->LivesHistory[0].Timestamp, 10);
  // The same loss on a server document without lives must stop at 0 and not reach -1.
  sides.Remote.Lives = 0;
  EXPECT_EQ(sides.Merge()->Lives, 0);
}

// Both devices have accepted the gift before they synchronised, or only one of them has.
TEST(PlayerDataMerge, CountsTheLifeOfAGiftOnce) {
  // Both records of the gift carry the same id as their last value. That is how they can be
  // recognised as one gift although their times differ, 10 and 20.
  const LivesDelta lost(5, 4, -1, "lost"), theirs(20, 5, 1, "inbox", "gift");
  for (const bool isAccepted : {true, false}) {
    Sides sides;
    sides.Cached.Lives = sides.Local.Lives = 4;
    sides.Cached.LivesHistory = sides.Local.LivesHistory = {lost};
    sides.Remote.Lives = 5;
    sides.Remote.LivesHistory = {lost, theirs};
    sides.Remote.AcceptedGifts.AddPayment("gift", {});
    if (isAccepted) {
      sides.Local.Lives = 5;
      sides.Local.LivesHistory.emplace_back(10, 5, 1, "inbox", "gift");
    } else {
      // The cached inbox is empty, so by comparison alone this gift would look newly arrived and
      // be added. The accepted gifts of the server have to keep it out.
      sides.Local.Inbox = {Gift("gift")};
    }
    const auto merged = sides.Merge();
    // Four lives and one gift make 5 in both cases; counting both acceptances would give 6. The
    // history likewise holds the loss and a single entry for the gift.
    EXPECT_EQ(merged->Lives, 5);
    EXPECT_EQ(merged->LivesHistory.size(), 2u);
    EXPECT_TRUE(merged->Inbox.empty());
  }
  // The reverse case: the device has accepted the gift while the server still lists it.
  Sides sides;
  sides.Local.AcceptedGifts.AddPayment("gift", {});
  sides.Remote.Inbox = {Gift("gift")};
  EXPECT_TRUE(sides.Merge()->Inbox.empty());
}

TEST(PlayerDataMerge, ForgetsOldGiftsButNoGoods) {
  Sides sides;
  // Each number makes two records, one without goods and one with a reward. Numbers below 700 are
  // local and the others remote, so the limit has to apply to the merged records and not to each
  // side.
  for (int i = 0; i < 1500; ++i) {
    PlayerData& player = i < 700 ? sides.Local : sides.Remote;
    player.AcceptedGifts.AddPayment(std::to_string(i), {});
    player.AcceptedGifts.AddPayment(fmt::format("extra {}", i), {{RewardIds::LivesUnrestricted, 1}});
  }
  const PaymentRecords gifts = sides.Merge()->AcceptedGifts;
  // All 1500 records with goods stay, and of those without goods just the last 1000, from 500 to
  // 1499.
  EXPECT_EQ(gifts.size(), 2500u);
  EXPECT_TRUE(gifts.Contains("extra 0") && gifts.Contains("1499") && gifts.Contains("500"));
  EXPECT_FALSE(gifts.Contains("499"));
}

TEST(PlayerDataMerge, TakesADamagedPaymentFromTheOtherDocument) {
  Sides sides;
  sides.Local.ClaimedBoxes.AddPayment("box", {{RewardIds::Coin, 5}});
  // The goods are the key of the outer map, here cut off so that they can't be parsed. The id
  // "box" must still be known, or the merge couldn't match it with the intact local record.
  JsonHelper::DeserializeObject(R"({"ClaimedBoxes":{"{\"coin\":":{"box":1}}})", sides.Remote);
  ASSERT_TRUE(sides.Remote.ClaimedBoxes.Contains("box"));
  // The sum is 5 because the box counts once, with the goods of the local record.
  EXPECT_EQ(sides.Merge()->ClaimedBoxes.Sum().Goods.Get(RewardIds::Coin), 5);
}

TEST(PlayerDataMerge, KeepsTheBestOfTheWay) {
  Sides sides;
  auto& local = MainOf(sides.Local);
  auto& remote = MainOf(sides.Remote);
  const auto highest = [&](NodeLocation localNode, NodeLocation remoteNode) {
    local.HighestNodeUnlocked = localNode;
    remote.HighestNodeUnlocked = remoteNode;
    return MainOf(*sides.Merge()).HighestNodeUnlocked->Export();
  };
  EXPECT_EQ(highest({"main", 2, "", 7}, {"main", 2, "", 5}), "main_2_7");
  // The world is compared before the level, so the first node of world 3 is beyond the ninth of
  // world 2.
  EXPECT_EQ(highest({"main", 2, "", 9}, {"main", 3, "", 1}), "main_3_1");

  // Fills a single place, so the local and the remote gate each know a level that the other lacks.
  const auto gate = [](int defeated, int place) {
    auto gate = std::make_shared<GateProgressProfile>();
    gate->NumberOfDefeatedLevels = defeated;
    gate->LevelProgressInLocationOrder[place] = Level(place + 1, 1);
    return gate;
  };
  local.LinearProgress = {{"main_1_1", Level(1, 900)}, {"main_1_2", Level(2, 1)}, {"main_1_11", gate(1, 0)}};
  remote.LinearProgress = {{"main_1_1", Level(3, 500)}, {"main_1_11", gate(2, 1)}};
  auto shop = std::make_shared<ShopProgressProfile>();
  shop->Completed = true;
  local.ShopProgress = {{"main_2_shop_1", shop}};
  remote.ShopProgress = {{"main_2_shop_1", std::make_shared<ShopProgressProfile>()}};
  const auto merged = sides.Merge();
  const auto& way = MainOf(*merged);
  // Stars and score are taken separately: 3 stars from the server and 900 points from the device
  // make a record that neither side had.
  EXPECT_TRUE(way.LinearProgress.Find("main_1_1")->IsEqual(Level(3, 900).get()));
  EXPECT_TRUE(way.LinearProgress.Find("main_1_2")->IsEqual(Level(2, 1).get()));
  const auto& mergedGate = static_cast<const GateProgressProfile&>(*way.LinearProgress.Find("main_1_11"));
  // The larger number counts, not the sum of 1 and 2, while the levels of both gates are put
  // together.
  EXPECT_EQ(mergedGate.NumberOfDefeatedLevels, 2);
  EXPECT_TRUE(mergedGate.LevelProgressInLocationOrder[0] && mergedGate.LevelProgressInLocationOrder[1]);
  EXPECT_TRUE(way.ShopProgress.Find("main_2_shop_1")->IsEqual(shop.get()));
}

/// If the result depended on the device, each device would keep overwriting the server's document with its
/// own.
TEST(PlayerDataMerge, BringsTwoDevicesToOneDocument) {
  std::shared_ptr<PlayerData> server = PlayerData().Copy();
  struct {
    // Cached is copied from Player, so Player has to be declared first.
    std::shared_ptr<PlayerData> Player = PlayerData().Copy(), Cached = Player->Copy();
  } devices[2];
  int sent = 0;
  // A merge counts as sent only if it changes the server's document. The device gets two separate
  // copies of the result, because later play must alter Player and leave Cached as the state last
  // synchronised. The parameter is auto because the struct has no name.
  const auto sync = [&](auto& device) {
    const auto now = PlayerDataMerge(device.Player.get(), device.Cached.get(), server.get()).Merge();
    if (!now->IsEqual(server.get())) ++sent;
    server = now;
    device.Player = now->Copy();
    device.Cached = now->Copy();
  };
  for (const char* name : {"Ben", "Cat"}) {
    PlayerData& player = *devices[*name == 'C'].Player;
    SocialHistoryData& friends = player.History.Social;
    friends.UniqueFriendsSentLivesTo = friends.UniqueFriendsHaveReceivedLivesFrom = {name};
    // The first letter serves as a time. 'C' is greater than 'B', so Cat's value is the later one
    // and has to win on both devices.
    player.TimeLastOfferedSendLives = *name;
  }
  for (int pass = 0; pass < 6; ++pass) sync(devices[pass % 2]);
  // Ben's first pass sends his data and Cat's adds hers. From the third pass on the devices only
  // receive, so four more passes must send nothing.
  EXPECT_EQ(sent, 2);
  EXPECT_TRUE(devices[0].Player->IsEqual(devices[1].Player.get()));
  EXPECT_EQ(server->History.Social.UniqueFriendsSentLivesTo, (std::vector<std::string>{"Ben", "Cat"}));
  EXPECT_EQ(server->TimeLastOfferedSendLives, 'C') << "or lives are offered again at each start";
}
