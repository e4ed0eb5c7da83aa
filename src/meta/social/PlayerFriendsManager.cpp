/*
 * Loads the player's friends and spreads each of them over four containers: the friend, the
 * position on the map, the scores by level and the place in a world. The queries for map, rankings
 * and lives read these. RefreshFriendsData replaces everything, while RefreshFriend takes one
 * friend out and adds the new document. New documents pass through AddFriends, which also sorts
 * the scores, an order that the rankings rely on. The containers are linked by social id, so a
 * friend has to leave all of them together. The dates of requests and gifts are in the player's
 * data and survive a refresh.
 */
#include "meta/social/PlayerFriendsManager.h"

#include <algorithm>

#include "context/StepTimes.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/TimeUtils.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/social/SocialService.h"

namespace {

const Logger logger("PlayerFriendsManager");

/// Dates of the last request or gift, by friend.
const OrderedMap<std::string, int64_t>& DatesOf(const PlayerData& player, bool isAsk) {
  return isAsk ? player.AskLifeDateByFriendID : player.SentLifeDateByFriendID;
}

std::string DisplayName(const PlayerData& player) {
  const std::string name = player.FacebookShortName.value_or("");
  // A short name that is present but empty also falls back to the display name.
  return name.empty() ? player.DisplayName.value_or("") : name;
}

}  // namespace

// Listeners and callback are notified on each path, including failed requests. If the account
// isn't linked, this happens before the method returns, otherwise once the service has answered.
void PlayerFriendsManager::RefreshFriendsData(std::function<void()> callback) {
  logger.Trace("Attempting to Refresh Friend Data");
  const auto finish = [this, callback = std::move(callback)] {
    Listeners();
    SafeInvoke(callback);
  };
  ISocialService& service = Services::Need<ISocialService>();
  if (!service.IsLoggedIntoFacebook()) {
    ClearFriendsList();
    return finish();
  }
  service.GetFriends([this, finish, asked = service.GetFacebookUser()](const auto& friends) {
    // The account may have changed meanwhile.
    const auto user = Services::Need<ISocialService>().GetFacebookUser();
    StepTimes::Report("Will Process Friends Data From Gamesparks");
    if (user && asked && user->Id == asked->Id) {
      // Stores the new id and compares the old one in a single step. After a change of account,
      // even a failed request then clears the previous player's friends.
      const bool isOtherUser = std::exchange(_userId, user->Id) != user->Id;
      // If the request has failed, known friends stay.
      if (friends || isOtherUser) ProcessFriendsData(friends.value_or(ISocialService::FriendDocuments()));
    }
    StepTimes::Report("Did Process Friends Data From Gamesparks");
    finish();
  });
}

void PlayerFriendsManager::RefreshFriend(const std::string& account) {
  Services::Need<ISocialService>().GetFriend(account, [this, account](const auto& found) {
    const auto user = Services::Need<ISocialService>().GetFacebookUser();
    // Another player's friends haven't been loaded yet.
    if (!found || !user || user->Id != _userId) return;
    // Removed first, because AddFriend skips ids that it already knows. If the returned list is
    // empty, the removal is all that happens.
    RemoveFriend(account);
    AddFriends(*found);
    Listeners();
  });
}

void PlayerFriendsManager::ClearFriendsList() {
  _friends.Clear();
  _friendsByNode.Clear();
  _scores.Clear();
  _worlds.Clear();
}

void PlayerFriendsManager::ProcessFriendsData(const std::vector<std::shared_ptr<PlayerData>>& friends) {
  ClearFriendsList();
  AddFriends(friends);
}

void PlayerFriendsManager::AddFriends(const std::vector<std::shared_ptr<PlayerData>>& friends) {
  for (const auto& data : friends) {
    try {
      // Caught per friend, so that one unreadable document doesn't keep the others from being
      // added.
      AddFriend(*data);
    } catch (const std::exception& error) {
      logger.Warn("the progress of the friend {0} can't be read: {1}", data->gameSparksId.value_or(""),
                  error.what());
    }
  }
  // AddFriend only appends scores, so the levels are sorted again after each batch. The sort must
  // be stable to preserve the shuffled order of equal scores.
  for (auto& [level, scores] : _scores) {
    // Shuffled first, so that the order of equal scores is random.
    GlobalRandomManager::Shuffle(scores);
    std::ranges::stable_sort(scores, std::greater(), &FriendScore::Score);
  }
  _player.PlayerData().History.Social.NumberOfFriendsPlayingTheGame = static_cast<int32_t>(_friends.size());
}

// Translates the back end's id into the social id, under which the other containers know the
// friend. Nodes, levels and worlds that lose their last friend keep an empty list.
void PlayerFriendsManager::RemoveFriend(const std::string& account) {
  const auto known = std::find_if(_friends.begin(), _friends.end(),
                                  [&](const auto& one) { return one.second.gameSparksId == account; });
  if (known == _friends.end()) return;
  // Copied, because the entry that known points to is gone after Remove, while the id is still
  // needed below.
  const std::string id = known->first;
  _friends.Remove(id);
  for (auto& [node, ids] : _friendsByNode) std::erase(ids, id);
  for (auto& [level, scores] : _scores) std::erase_if(scores, [&](const auto& one) { return one.Id == id; });
  for (auto& [world, places] : _worlds) {
    std::erase_if(places, [&](const auto& one) { return one.FacebookId == id; });
  }
}

void PlayerFriendsManager::AddFriend(const PlayerData& data) {
  const std::string id = data.facebookId.value_or("");
  const FacebookFriend who{DisplayName(data), id, data.gameSparksId.value_or(""), ""};
  // Registered before the progress is read, so friends without usable progress can still be asked
  // for lives; they are just absent from the map. Documents without a social id and duplicates are
  // skipped.
  if (id.empty() || !_friends.Add(id, who)) return;
  const auto progress = std::dynamic_pointer_cast<SagaMapProgressProfile>(
      data.UniverseProgresses.Get(UniverseProgressModule::Main));
  if (!progress || !progress->HighestNodeUnlocked) return;
  // A friend with a newer version may be in a world that doesn't exist here.
  progress->ClampToCatalogue();
  // Has to follow the registration in _friends, where the ranking looks up the name for each
  // score.
  AddScores(id, *progress);
  _friendsByNode[*progress->HighestNodeUnlocked].push_back(id);
  logger.Debug("Added Highest Unlocked Node for Friend {0}: World-{1}, Node-{2}", who.name,
               progress->HighestNodeUnlocked->World, progress->HighestNodeUnlocked->Node);
  AddToWorld(who, *progress);
}

// Level indices start at 1. The score of a single level is filed under its node with index 1, that
// of a gate's third level under the gate's node with index 3. Scores of 0 are left out, so these
// friends don't appear in the ranking.
void PlayerFriendsManager::AddScores(const std::string& id, const SagaMapProgressProfile& progress) {
  const auto add = [&](const std::string& node, int index, const LevelProgressProfile* record) {
    if (record && record->Score > 0) _scores[{NodeLocation(node), index}].push_back({id, record->Score});
  };
  for (const auto& [node, record] : progress.LinearProgress) {
    add(node, 1, dynamic_cast<const LevelProgressProfile*>(&record));
    const auto* gate = dynamic_cast<const GateProgressProfile*>(&record);
    for (size_t i = 0; gate && i < gate->LevelProgressInLocationOrder.size(); ++i) {
      add(node, static_cast<int>(i) + 1, gate->LevelProgressInLocationOrder[i].get());
    }
  }
}

void PlayerFriendsManager::AddToWorld(const FacebookFriend& who, SagaMapProgressProfile& progress) {
  const auto node = UniverseAccessor::GetCatalogue().GetNodeByIndex(*progress.HighestNodeUnlocked);
  FriendDataForWorld place{who.facebookId, who.name, 0, false};
  if (const auto* gate = dynamic_cast<const GateNodeProfile*>(node.get())) {
    const auto record = progress.GetGateProgress(gate, false);
    place.IsAtGate = true;
    // The next level to beat: 3 after two defeated levels, 1 if there is no record for the gate
    // yet.
    place.DisplayLevel = (record ? record->NumberOfDefeatedLevels : 0) + 1;
  } else if (dynamic_cast<const LevelNodeProfile*>(node.get())) {
    place.DisplayLevel = node->DisplayNumber;
  } else {
    logger.Warn("Friend Player Data Highest Node was null");
    return;
  }
  _worlds[progress.HighestNodeUnlocked->World].push_back(std::move(place));
}

std::vector<FriendDataForWorld> PlayerFriendsManager::GetFriendsInfoForWorldID(int world) const {
  std::vector<FriendDataForWorld> friends = _worlds.Get(world);
  // Pairs compare the gate flag first, and false sorts before true. A friend at level 40 therefore
  // precedes one at the first level of a gate.
  std::ranges::stable_sort(
      friends, {}, [](const FriendDataForWorld& who) { return std::pair(who.IsAtGate, who.DisplayLevel); });
  return friends;
}

// The player's row comes on top of the limit, so up to maxFriendsToInclude + 1 rows are returned.
// Example: friends have 900, 700, 700 and 500, and the limit is 2. A player with 700 gets the rows
// 900, player (rank 2), 700. A player with 300 comes last, after 900 and 700, with rank 5.
std::vector<SocialPlayerRankingData> PlayerFriendsManager::GetTopFriendScoresForLevelWithPlayerScore(
    const LevelLocation& level, int score, int maxFriendsToInclude) const {
  const std::vector<FriendScore> scores = _scores.Get(level);
  // The player is ranked before friends with the same score.
  const auto better =
      std::ranges::partition_point(scores, [score](const FriendScore& other) { return other.Score > score; });
  // The binary search needs the scores in descending order. The result is the number of friends
  // who are strictly better.
  const size_t above = static_cast<size_t>(better - scores.begin());
  // A negative limit counts as 0, which leaves only the player's row.
  const size_t shown = std::min(scores.size(), static_cast<size_t>(std::max(0, maxFriendsToInclude)));

  std::vector<SocialPlayerRankingData> ranking;
  for (size_t i = 0; i < shown; ++i) {
    ranking.push_back({false, scores[i].Score, scores[i].Id, _friends.At(scores[i].Id).name, 0});
  }
  const PlayerData& player = _player.PlayerData();
  // Limited to the shown rows: a player ranked further down is put at the end, but keeps the real
  // rank.
  const auto place = ranking.begin() + static_cast<std::ptrdiff_t>(std::min(above, shown));
  ranking.insert(
      place, {true, score, player.facebookId.value_or(""), DisplayName(player), static_cast<int>(above) + 1});
  return ranking;
}

PlayerFriendsManager::FriendList PlayerFriendsManager::GetFriendsLimitedBy(bool isAsk) const {
  FriendList friends = _friends.Values();
  std::erase_if(friends, [&](const FacebookFriend& who) {
    return !CanPlayerAskOrSendLifeFromFriend(isAsk, who.facebookId);
  });
  return friends;
}

bool PlayerFriendsManager::CanPlayerAskOrSendLifeFromFriend(bool isAsk, const std::string& id) const {
  if (!_friends.Contains(id)) return false;
  const int64_t* last = DatesOf(_player.PlayerData(), isAsk).Find(id);
  if (!last) return true;
  // A rolling period rather than a calendar day. At exactly one day the friend is still blocked.
  const int64_t passed = TimeUtils::GetTimeNowInMilliseconds() - *last;
  // A date in the future means that the clock was ahead.
  return passed < 0 || passed > TimeUtils::MILLISECONDS_IN_A_DAY;
}

// Overwrites earlier dates, which restarts the waiting period. Requests and gifts have separate
// dates, so one doesn't block the other.
void PlayerFriendsManager::MarkListOfFriendsSentOrAskedLifeDateAsNow(bool isAsk, const FriendList& friends) {
  PlayerData& player = _player.PlayerData();
  auto& dates = isAsk ? player.AskLifeDateByFriendID : player.SentLifeDateByFriendID;
  for (const FacebookFriend& who : friends) {
    dates.Set(who.facebookId, TimeUtils::GetTimeNowInMilliseconds());
  }
}
