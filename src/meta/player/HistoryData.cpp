/*
 * Merges three versions of the player's history and compares two. The history passes the local,
 * cached and remote version of each part to that part, which merges its own fields. Counters and
 * single values are each computed from their three versions, while lists of friends are united.
 * The object that receives the result may be one of the three versions, so collections are built
 * aside and assigned last.
 */
#include "meta/player/HistoryData.h"

#include <unordered_set>

#include "framework/profiles/MergeUtils.h"

void HistoryData::Merge(const HistoryData& local, const HistoryData& cache, const HistoryData& remote) {
  OriginalVersion =
      MergeUtils::MergeValue(local.OriginalVersion, cache.OriginalVersion, remote.OriginalVersion);
  PreviousGamesparksId = MergeUtils::MergeValue(local.PreviousGamesparksId, cache.PreviousGamesparksId,
                                                remote.PreviousGamesparksId);
  Social.Merge(local.Social, cache.Social, remote.Social);
  Game.Merge(local.Game, cache.Game, remote.Game);
  Spend.Merge(local.Spend, cache.Spend, remote.Spend);
  Purchase.Merge(local.Purchase, cache.Purchase, remote.Purchase);
  AppRating.Merge(local.AppRating, cache.AppRating, remote.AppRating);
}

// A new field must be added here, in `Merge` and in `Describe`. Otherwise a difference in it goes
// unnoticed, it keeps the value of this object in a merge, or it isn't stored.
bool HistoryData::HasSameValues(const HistoryData& other) const {
  return OriginalVersion == other.OriginalVersion && PreviousGamesparksId == other.PreviousGamesparksId &&
         Social.IsEqual(&other.Social) && Game.IsEqual(&other.Game) && Spend.IsEqual(&other.Spend) &&
         Purchase.IsEqual(&other.Purchase) && AppRating.IsEqual(&other.AppRating);
}

void SocialHistoryData::Merge(const SocialHistoryData& local, const SocialHistoryData& cache,
                              const SocialHistoryData& remote) {
  // Replaces this object at the end, so a field that isn't merged below would fall back to its
  // default.
  SocialHistoryData merged;
  merged.NumberOfFriendsPlayingTheGame =
      MergeUtils::MergeValue(local.NumberOfFriendsPlayingTheGame, cache.NumberOfFriendsPlayingTheGame,
                             remote.NumberOfFriendsPlayingTheGame);
  // The counters share one type, which lets a single loop merge them through member pointers. The
  // number of friends above isn't in the list because it is merged as a plain value.
  for (auto count : {&SocialHistoryData::NumberOfInviteClicks, &SocialHistoryData::LifetimeSuccessfullShares,
                     &SocialHistoryData::LifetimeAcceptedLives, &SocialHistoryData::LifetimeReceivedLives,
                     &SocialHistoryData::LifetimeRequestedLives, &SocialHistoryData::LifetimeSentLives}) {
    merged.*count = MergeUtils::MergeInt(local.*count, cache.*count, remote.*count);
  }
  for (auto friends : {&SocialHistoryData::UniqueFriendsHaveAcceptedLivesFrom,
                       &SocialHistoryData::UniqueFriendsHaveReceivedLivesFrom,
                       &SocialHistoryData::UniqueFriendsHaveRequestedLivesTo,
                       &SocialHistoryData::UniqueFriendsSentLivesTo}) {
    std::unordered_set<std::string> known;
    // The order of the sides determines the order of the result: remote ids come first, and then
    // those that only the cache or the local version has. Remote A, B with cached B and local B, C
    // gives A, B, C. An id that was removed on one side comes back if another still has it.
    for (const SocialHistoryData* side : {&remote, &cache, &local}) {
      for (const std::string& id : side->*friends) {
        if (known.insert(id).second) (merged.*friends).push_back(id);
      }
    }
  }
  *this = std::move(merged);
}

void SpendingHistoryData::Merge(const SpendingHistoryData& local, const SpendingHistoryData& cache,
                                const SpendingHistoryData& remote) {
  OrderedMap<std::string, int32_t> rewards;
  for (const SpendingHistoryData* side : {&local, &cache, &remote}) {
    // Visits the ids of all sides, so that a reward that only one of them knows isn't lost. The
    // amount of the visited side isn't used: all three are looked up by id, and an id that occurs
    // on several sides gets the same result each time.
    for (const auto& [id, amount] : side->NumberOfRewardsPurchased) {
      rewards.Set(
          id, MergeUtils::MergeInt(local.GetNumberOfRewardPurchased(id), cache.GetNumberOfRewardPurchased(id),
                                   remote.GetNumberOfRewardPurchased(id)));
    }
  }
  NumberOfMysteryBoxesCollected =
      MergeUtils::MergeInt(local.NumberOfMysteryBoxesCollected, cache.NumberOfMysteryBoxesCollected,
                           remote.NumberOfMysteryBoxesCollected);
  NumberOfRewardsPurchased = std::move(rewards);
}

// The fields are merged independently of each other, so the result may combine values from
// different sides.
void RatingHistoryData::Merge(const RatingHistoryData& local, const RatingHistoryData& cache,
                              const RatingHistoryData& remote) {
  PopupShouldTrigger =
      MergeUtils::MergeValue(local.PopupShouldTrigger, cache.PopupShouldTrigger, remote.PopupShouldTrigger);
  RatingGiven = MergeUtils::MergeValue(local.RatingGiven, cache.RatingGiven, remote.RatingGiven);
  Source = MergeUtils::MergeValue(local.Source, cache.Source, remote.Source);
}

void HistoryData::Describe(Fields& fields) {
  fields("OriginalVersion", OriginalVersion);
  fields("PreviousGamesparksId", PreviousGamesparksId);
  fields("Social", Social);
  fields("Game", Game);
  fields("Spend", Spend);
  fields("Purchase", Purchase);
  fields("AppRating", AppRating);
}
