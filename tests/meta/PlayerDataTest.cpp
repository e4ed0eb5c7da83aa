#include "meta/player/PlayerData.h"

#include <gtest/gtest.h>

#include "framework/profiles/JsonHelper.h"

TEST(PlayerData, StaysTheSameWhenItIsStoredAndReadBack) {
  ProfileParser::AddConverters(PlayerData::MakeConverters());
  const char* stored =
      R"({"SchemaVersion":7,"Revision":3,"LastTransactions":{"pad":"t1"},"LastTransaction":"t1",)"
      R"("DisplayName":"Ann","gameSparksId":"gs1","facebookId":"","QuillbayId":"q",)"
      R"("CoinBalance":50,"BoosterInventory":{"booster_tile-pop":2},)"
      R"("TimedRewardInventory":{"ActiveTimedRewards":{"lives_unrestricted":)"
      R"({"RewardId":"lives_unrestricted","TimeWhenRewardEnds":1750000000000}}},)"
      R"("DiamondFragmentInventory":{"Amount":1,"HasOpenedADiamondBoxAtLeastOnce":true,)"
      R"("LifeTimeTotalFragments":3},"CreationTime":0,"Lives":4,"TimeRegenerationStarted":1700000000000,)"
      R"("LivesHistory":[{"Timestamp":1700000000000,"NewValue":4,"DeltaValue":-1,"Source":"lost"}],)"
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
      R"("PendingTransactions":[{"TransactionId":"i1","Timestamp":1}]},"AppRating":)"
      R"({"PopupShouldTrigger":false,"RatingGiven":0,"Source":""}},"GDPR":{"ActiveClaimCode":""},)"
      R"("MissionSave":{"ProgressesByCategory":{},"NumberOfMissionsCompleted":0},"StoryMissionSave":)"
      R"({"SystemIsAlreadyUnlocked":false,"StoryMissionsStarted":0,"StoryMissionsSuccessfullyCompleted":0,)"
      R"("StoryMissionsEndedButNotCompleted":0,"NumberOfTotalTimerExtensions":0,)"
      R"("HasSeenFirstMissionStory":false,"RecentlySeenMissionStoryIds":[],"NoRepeatMissionStoryIds":[],)"
      R"("CompletedAttemptIds":[],"NumberOfListRefreshes":0},"LiveOpsData":{"ActiveEvents":{"e1":)"
      R"({"ClassId":"LiveOpsEventData","UniqueId":"0a","Key":"a_e1","PersonalStartTime":5,)"
      R"("OverrideEndTime":0}},"InvalidatedUniqueIds":[],"InvalidatedEventIds":[],"SeenKeys":[]}})";
  const auto data = JsonHelper::DeserializeObject<PlayerData>(stored);
  ASSERT_TRUE(data);
  EXPECT_EQ(JsonHelper::SerializeObject(*data), stored);
}
