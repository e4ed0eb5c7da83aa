/*
 * Collects a snapshot of the player, the device and the game history as named attributes for
 * Leanplum. One table pairs each name with a function that reads its value, and both GetKeys and
 * PopulateData walk this table, so the names and values can't drift apart. CleanData changes the
 * filled map in place, so it has an effect only between PopulateData and SendToProvider. Sending
 * is left to the task queue.
 */
#include "services/analytics/KQAttributesService.h"

#include <cmath>

#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/OSNotification.h"
#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/social/SocialService.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/adapters/ServiceKeys.h"

namespace {

using Social = FacebookExtendedData;
// Used for the inventory balance and for the purchase count, so both attributes refer to the same
// item.
constexpr const char* PlusMoves = "booster_plus-moves";

// Everything that the table's functions read from, gathered once for each PopulateData call.
// Manager and Player are references, so a Source must not be kept beyond the call, while Saga
// shares ownership of the progress.
struct Source {
  PlayerManager& Manager;
  const PlayerData& Player;
  /// Progress on the main map. Null if the stored object is of another class.
  std::shared_ptr<SagaMapProgressProfile> Saga;

  AnyValue Booster(const char* id) const {
    return Manager.BoosterInventoryModule.GetBoosterInventoryAmount(id);
  }
  AnyValue Network(const char* field) const { return Player.FacebookExtended.GetField(field); }
  const SocialHistoryData& Friends() const { return Player.History.Social; }
  const GameHistoryData& Game() const { return Player.History.Game; }
  const SpendingHistoryData& Spend() const { return Player.History.Spend; }
  const PurchaseHistoryData& Purchase() const { return Player.History.Purchase; }

  // Divides all stars by the whole part of the highest achieved level number. For example, "12.5"
  // counts as 12 levels, so 30 stars give 2.5. Missing progress, or text that doesn't start with a
  // number, gives 0 and avoids a division by zero.
  AnyValue StarsPerLevel() const {
    if (!Saga) return 0.0;
    const double levels = std::floor(std::atof(Saga->GetAnalyticsNumberForHighestAchievedNode().c_str()));
    return levels > 0 ? static_cast<double>(Saga->GetTotalCompletedStars()) / levels : 0;
  }
  // Average number of finished attempts for each win: 10 wins and 5 losses give 1.5. Without a win
  // the result is 0, however many losses there are.
  AnyValue AttemptsToWin() const {
    const double wins = Game().NumberOfLevelWins;
    return wins >= 1 ? (wins + Game().NumberOfLevelLosses) / wins : 0;
  }
  // Share of the times out of moves that led to a purchase: 3 purchases in 12 cases give 0.25. The
  // result -1 means that the player never ran out of moves, unlike 0, which means that nothing was
  // bought.
  AnyValue MovesRate() const {
    const double times = Game().NumbersOfTimesRanOutOfMoves;
    return times >= 1 ? Spend().GetNumberOfRewardPurchased("extra_moves") / times : -1;
  }
  // The order of the checks matters. "FB" needs both logins; a stored Facebook id without them
  // means that the connection isn't complete. Only players without such an id are then told apart
  // by whether they had an earlier GameSparks id.
  AnyValue AccountType() const {
    const ISocialService& social = Services::Need<ISocialService>();
    if (social.IsLoggedIntoFacebook() && social.IsLoggedIntoFacebookSdk()) return "FB";
    if (Player.facebookId && !Player.facebookId->empty()) return "TRYING TO CONNECT";
    return Player.History.PreviousGamesparksId.empty() ? "DEVICE" : "LOGGED OUT";
  }
  // The rating comes from the player's data and is used as an index, so values outside 0 to 2 fall
  // back to the first entry.
  AnyValue Rating() const {
    const int32_t given = Player.History.AppRating.RatingGiven;
    return AppRatingOptions::LookupArray[given >= 0 && given <= 2 ? given : 0];
  }
  // Lists the keys from last to first, each followed by a comma: "a" and "b" become "b,a,". No
  // keys give an empty text, which CleanData then replaces.
  AnyValue Messages() const {
    std::string list;
    const std::vector<std::string>& seen = Player.LiveOpsData.SeenKeys;
    for (auto key = seen.rbegin(); key != seen.rend(); ++key) list += *key + ",";
    return list;
  }
};

AnyValue Count(const std::vector<std::string>& list) {
  return static_cast<int>(list.size());
}

// Value is a plain function pointer, so the functions in the table can't capture anything and must
// take all they need from the Source or from static functions.
struct Attribute {
  const char* Name;
  AnyValue (*Value)(const Source& from);
};

#define VALUE(expression) [](const Source& from) -> AnyValue { return expression; }
// The values are read when PopulateData calls the functions, not when the table is built. The
// names are the keys under which the service receives the values, so renaming one starts a
// different attribute there. Entries that use Saga must check it for null first, either here or in
// the Source method they call. The form double{...} accepts only conversions that can't lose
// precision.
const Attribute Attributes[] = {
    {"Balance Coins", VALUE(from.Manager.WalletModule.GetCoins())},
    {"Balance Lives", VALUE(from.Manager.LivesModule.GetLives())},
    {"Balance Boosters Total", VALUE(from.Manager.BoosterInventoryModule.GetBoosterTotal())},
    {"Balance Booster Single Tile Removal", VALUE(from.Booster("booster_tile-pop"))},
    {"Balance Booster Row Clear", VALUE(from.Booster("booster_line-clear_horizontal"))},
    {"Balance Booster Column Clear", VALUE(from.Booster("booster_line-clear_vertical"))},
    {"Balance Booster Snow Cone", VALUE(from.Booster("booster_color-clear"))},
    {"Balance Booster Face Pop", VALUE(from.Booster("booster_color-change"))},
    {"Balance Booster Moves", VALUE(from.Booster(PlusMoves))},
    {"Balance Inbox Lives", VALUE(static_cast<int>(std::ranges::count(from.Player.Inbox, GiftType::Lives,
                                                                      &FacebookGiftData::type)))},
    {"Facebook Birthday", VALUE(from.Network(Social::Birthday))},
    {"Facebook Email", VALUE(from.Network(Social::Email))},
    {"Facebook Name", VALUE(from.Network(Social::Name))},
    {"Facebook First Name", VALUE(from.Network(Social::First))},
    {"Facebook Last Name", VALUE(from.Network(Social::Last))},
    {"Facebook Gender", VALUE(from.Network(Social::Gender))},
    {"Facebook ID", VALUE(from.Network(Social::Id))},
    {"Facebook Locale", VALUE(from.Network(Social::Locale))},
    {"Facebook Timezone", VALUE(from.Network(Social::Timezone))},
    {"Facebook URL", VALUE(from.Network(Social::Url))},
    {"Facebook Friends Playing Game Total", VALUE(from.Friends().NumberOfFriendsPlayingTheGame)},
    {"Facebook Invite Clicks", VALUE(from.Friends().NumberOfInviteClicks)},
    {"Facebook Lives Accept Unique", VALUE(Count(from.Friends().UniqueFriendsHaveAcceptedLivesFrom))},
    {"Facebook Lives Accepted Total", VALUE(from.Friends().LifetimeAcceptedLives)},
    {"Facebook Lives Received Total", VALUE(from.Friends().LifetimeReceivedLives)},
    {"Facebook Lives Received Unique", VALUE(Count(from.Friends().UniqueFriendsHaveReceivedLivesFrom))},
    {"Facebook Lives Requested Total", VALUE(from.Friends().LifetimeRequestedLives)},
    {"Facebook Lives Requested Unique", VALUE(Count(from.Friends().UniqueFriendsHaveRequestedLivesTo))},
    {"Facebook Lives Send Total", VALUE(from.Friends().LifetimeSentLives)},
    {"Facebook Lives Send Unique", VALUE(Count(from.Friends().UniqueFriendsSentLivesTo))},
    {"Facebook Share Total", VALUE(from.Friends().LifetimeSuccessfullShares)},
    {"Android Advertising ID", VALUE(DeviceInfo::GetAndroidAAID())},
    {"IDFV", VALUE(DeviceInfo::GetIDFV())},
    {"PID", VALUE(from.Player.QuillbayId.value_or(KQAttributesService::Missing))},
    {"GameSparks ID", VALUE(from.Player.gameSparksId.value_or(KQAttributesService::Missing))},
    {"Environment", VALUE(NameOf(DeviceInfo::GetServerEnvironment()))},
    {"Developer", VALUE(DeviceInfo::IsDeveloperBuild)},
    {"Account Type", VALUE(from.AccountType())},
    {"Current App Version", VALUE(DeviceInfo::GetVersion())},
    {"Start App Version", VALUE(from.Player.History.OriginalVersion)},
    {"Notification Setting", VALUE(OSNotification::GetPermission() == NotificationPermission::ACCEPTED)},
    {"Stars Total", VALUE(from.Saga ? from.Saga->GetTotalCompletedStars() : 0)},
    {"Total Stars Avg", VALUE(from.StarsPerLevel())},
    {"Trailing 10 Levels Avg", VALUE(from.Saga ? double{from.Saga->CalculateMMR()} : 0.0)},
    {"Average ATW", VALUE(from.AttemptsToWin())},
    {"Level Complete Total", VALUE(from.Game().NumberOfLevelWins)},
    {"Level Out of Moves Total", VALUE(from.Game().NumbersOfTimesRanOutOfMoves)},
    {"Level Fail Total", VALUE(from.Game().NumberOfLevelLosses)},
    {"Level Gate Unlock Total", VALUE(from.Saga ? from.Saga->GetGatesCompleted() : 0)},
    {"Level Quit Total", VALUE(from.Game().NumberOfLevelQuits)},
    {"Level Start Total", VALUE(from.Game().NumberOfLevelStarts)},
    {"Lives Run Out Total", VALUE(from.Game().NumberOfOutOfLives)},
    {"Suspicious Clock", VALUE(from.Game().NumberOfSuspiciousLives)},
    {"Max Level Played", VALUE(from.Saga ? from.Saga->GetAnalyticsNumberForHighestPlayedNode(
                                               from.Manager.PlayerData().History.Game)
                                         : "")},
    {"Max Level Completed", VALUE(from.Saga ? from.Saga->GetAnalyticsNumberForHighestAchievedNode() : "")},
    {"Current Level", VALUE(from.Game().LastLevelPlayed)},
    {"Current Game Mode", VALUE(from.Game().LastModePlayed)},
    {"App Rating", VALUE(from.Rating())},
    {"Message List", VALUE(from.Messages())},
    {"Deliveries Completed", VALUE(from.Player.StoryMissionSave.StoryMissionsSuccessfullyCompleted)},
    {"Deliveries Started", VALUE(from.Player.StoryMissionSave.StoryMissionsStarted)},
    {"Deliveries Total Extensions", VALUE(from.Player.StoryMissionSave.NumberOfTotalTimerExtensions)},
    {"Moves Booster Purchased", VALUE(from.Spend().GetNumberOfRewardPurchased(PlusMoves))},
    {"Spend Extra Moves Total", VALUE(from.Spend().GetNumberOfRewardPurchased("extra_moves"))},
    {"Spend Extra Moves Rate", VALUE(from.MovesRate())},
    {"Spend Lives Total", VALUE(from.Spend().GetNumberOfLivesPurchased())},
    {"Collect Gift Box Total", VALUE(from.Spend().NumberOfMysteryBoxesCollected)},
    {"Purchase List", VALUE(from.Purchase().PrintPurchaseList())},
    {"Coins Purchased Total", VALUE(from.Purchase().NumberOfCoinsPurchased)},
    {"Largest Purchase", VALUE(double{from.Purchase().HighestDollarPurchased})},
    {"Coin Packages Purchased Total", VALUE(from.Purchase().NumberOfCoinIAPPackagesPurchased)},
    {"Coins Purchased Days Since Last", VALUE(double{from.Purchase().GetDaysSinceLastIapPurchase()})},
};
#undef VALUE

}  // namespace

// Returns the names in table order. It needs no player, so it works before any data is loaded.
std::vector<std::string> KQAttributesService::GetKeys() {
  std::vector<std::string> keys;
  for (const Attribute& one : Attributes) keys.emplace_back(one.Name);
  return keys;
}

// Reads the live player without a lock, so it must run on the thread that owns the player. The
// PlayerManager must already be registered.
void KQAttributesService::PopulateData(AnyValue::Map& data) {
  PlayerManager& manager = Services::Need<PlayerManager>();
  const Source source{manager, manager.PlayerData(),
                      manager.UniverseProgressModule.GetMainSagaMapProgressProfile()};
  for (const Attribute& one : Attributes) data.Set(one.Name, one.Value(source));
}

// Replaces empty texts with an empty value but keeps their keys, so the map doesn't change its
// structure during the loop. For example, "Max Level Played" is empty if there is no map progress.
// Numbers and flags stay as they are, even 0 and false.
void KQAttributesService::CleanData(AnyValue::Map& data) {
  for (auto& [key, value] : data) {
    const auto* text = value.As<std::string>();
    if (text && text->empty()) value = AnyValue();
  }
}

void KQAttributesService::SendToProvider(const AnyValue::Map& data) {
  // The task gets its own copy of the data, because the caller's map may be gone when it runs. The
  // service, too, is looked up only then.
  TaskQueue::AddTask([data] { Services::Need<LeanplumGameService>().SendAttributes(data); });
}
