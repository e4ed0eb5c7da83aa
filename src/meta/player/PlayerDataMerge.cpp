#include "meta/player/PlayerDataMerge.h"

#include <unordered_set>

#include "framework/core/Log.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"

namespace {

const Logger _log("PlayerDataMerge");

/// Lives that grew back are no change of the player's: the merged document has its own clock.
constexpr const char* regenerated = "regenerated";

void KeepBest(const LevelProgressProfile& local, LevelProgressProfile& merged) {
  merged.NumberOfStars = std::max(merged.NumberOfStars, local.NumberOfStars);
  merged.Score = std::max(merged.Score, local.Score);
}

void KeepBest(const GateProgressProfile& local, GateProgressProfile& merged) {
  merged.NumberOfDefeatedLevels = std::max(merged.NumberOfDefeatedLevels, local.NumberOfDefeatedLevels);
  merged.NumberOfSkippedLevels = std::max(merged.NumberOfSkippedLevels, local.NumberOfSkippedLevels);
  for (size_t i = 0; i < local.LevelProgressInLocationOrder.size(); ++i) {
    const auto& localLevel = local.LevelProgressInLocationOrder[i];
    auto& mergedLevel = merged.LevelProgressInLocationOrder[i];
    if (localLevel && mergedLevel) {
      KeepBest(*localLevel, *mergedLevel);
    } else if (localLevel) {
      mergedLevel = localLevel;
    }
  }
}

void KeepBest(const ShopProgressProfile& local, ShopProgressProfile& merged) {
  merged.Completed = merged.Completed || local.Completed;
}

/// Nothing when they aren't both of the kind.
template <class Kind>
bool KeepBestOf(const NodeProgressProfile* local, NodeProgressProfile* merged) {
  const auto* one = dynamic_cast<const Kind*>(local);
  auto* other = dynamic_cast<Kind*>(merged);
  if (!one || !other) return false;
  KeepBest(*one, *other);
  return true;
}

void MergeNodes(const SagaMapProgressProfile::Nodes& local, SagaMapProgressProfile::Nodes& merged) {
  for (const auto& [node, progress] : local) {
    if (!progress) continue;
    auto& mergedProgress = merged[node];
    if (!mergedProgress) {
      mergedProgress = std::static_pointer_cast<NodeProgressProfile>(progress->Copy());
      continue;
    }
    KeepBestOf<LevelProgressProfile>(progress.get(), mergedProgress.get()) ||
        KeepBestOf<GateProgressProfile>(progress.get(), mergedProgress.get()) ||
        KeepBestOf<ShopProgressProfile>(progress.get(), mergedProgress.get());
  }
}

void MergeHighestNode(const SagaMapProgressProfile& local, SagaMapProgressProfile& merged) {
  if (!local.HighestNodeUnlocked) return;
  const NodeLocation& highest = *local.HighestNodeUnlocked;
  const auto& other = merged.HighestNodeUnlocked;
  if (!other || std::pair(other->World, other->Node) < std::pair(highest.World, highest.Node)) {
    merged.HighestNodeUnlocked = highest;
  }
}

}  // namespace

std::shared_ptr<const PlayerData> PlayerDataMerge::CopyOf(const PlayerData* data, const char* name) {
  AssertNotNull(data, name);
  return data->Copy();
}

PlayerDataMerge::PlayerDataMerge(const PlayerData* local, const PlayerData* cached, const PlayerData* remote)
    : _local(CopyOf(local, "local")), _cached(CopyOf(cached, "cached")), _remote(CopyOf(remote, "remote")) {}

std::shared_ptr<PlayerData> PlayerDataMerge::Merge() const {
  const auto merged = _remote->Copy();
  MergeFacebook(*merged);
  MergeLives(*merged);
  merged->CoinBalance = MergeInt(_local->CoinBalance, _cached->CoinBalance, _remote->CoinBalance);
  MergeBoosters(*merged);
  merged->CreationTime = MergeValue(_local->CreationTime, _cached->CreationTime, _remote->CreationTime);
  MergeUniverses(*merged);
  MergeRailroadTutorial(_local->TutorialProgress, merged->TutorialProgress, _cached->TutorialProgress);
  MergeInbox(*merged);
  MergeAskOrSendLives(_local->AskLifeDateByFriendID, merged->AskLifeDateByFriendID,
                      _cached->AskLifeDateByFriendID);
  MergeAskOrSendLives(_local->SentLifeDateByFriendID, merged->SentLifeDateByFriendID,
                      _cached->SentLifeDateByFriendID);
  MergeIPlayerData(*merged);
  return merged;
}

void PlayerDataMerge::MergeFacebook(PlayerData& merged) const {
  merged.HasPlayerReceivedFacebookConnectionBonus |= _local->HasPlayerReceivedFacebookConnectionBonus;
  merged.facebookId = MergeValue(_local->facebookId, _cached->facebookId, _remote->facebookId);
  merged.FacebookShortName =
      MergeValue(_local->FacebookShortName, _cached->FacebookShortName, _remote->FacebookShortName);
}

void PlayerDataMerge::MergeLives(PlayerData& merged) const {
  std::unordered_set<int64_t> agreed;
  for (const LivesDelta& change : _cached->LivesHistory) agreed.insert(change.Timestamp);
  int64_t lives = _remote->Lives;
  merged.LivesHistory.clear();
  for (const LivesDelta& change : _local->LivesHistory) {
    if (agreed.contains(change.Timestamp) || change.Source == regenerated) continue;
    lives += change.DeltaValue;
    merged.LivesHistory.push_back(change);
  }
  merged.Lives = static_cast<int32_t>(std::clamp<int64_t>(lives, 0, std::numeric_limits<int32_t>::max()));
}

void PlayerDataMerge::MergeBoosters(PlayerData& merged) const {
  for (const auto& [booster, count] : _local->BoosterInventory) {
    const int32_t* cached = _cached->BoosterInventory.Find(booster);
    const int32_t* remote = _remote->BoosterInventory.Find(booster);
    if (cached && remote) {
      merged.BoosterInventory.Set(booster, MergeInt(count, *cached, *remote));
    } else {
      _log.Error("{} is missing on the server or from what was agreed", booster);
      merged.BoosterInventory.Set(booster, count);
    }
  }
}

void PlayerDataMerge::MergeUniverses(PlayerData& merged) const {
  for (const auto& [universe, progress] : _local->UniverseProgresses) {
    const auto local = std::dynamic_pointer_cast<SagaMapProgressProfile>(progress);
    if (!local) continue;
    auto& stored = merged.UniverseProgresses[universe];
    if (!stored) {
      stored = std::make_shared<SagaMapProgressProfile>();
      stored->Initialize(universe);
    }
    const auto saga = std::dynamic_pointer_cast<SagaMapProgressProfile>(stored);
    if (!saga) continue;
    MergeHighestNode(*local, *saga);
    MergeNodes(local->LinearProgress, saga->LinearProgress);
    MergeNodes(local->ShopProgress, saga->ShopProgress);
  }
}

void PlayerDataMerge::MergeRailroadTutorial(const OrderedMap<std::string, bool>& local,
                                            OrderedMap<std::string, bool>& merged,
                                            const OrderedMap<std::string, bool>& cached) {
  for (const auto& [tutorial, isDone] : local) merged.Set(tutorial, isDone || merged.Get(tutorial));
  for (const auto& [tutorial, isDone] : cached) {
    if (!local.Contains(tutorial)) merged.Remove(tutorial);
  }
}

void PlayerDataMerge::MergeInbox(PlayerData& merged) const {
  const auto holds = [](const std::vector<FacebookGiftData>& inbox, const FacebookGiftData& gift) {
    return std::any_of(inbox.begin(), inbox.end(), [&](const auto& other) { return other.id == gift.id; });
  };
  std::vector<FacebookGiftData> arrived;
  for (const FacebookGiftData& gift : _local->Inbox) {
    if (!holds(_cached->Inbox, gift) && !holds(merged.Inbox, gift)) arrived.push_back(gift);
  }
  merged.Inbox.insert(merged.Inbox.end(), arrived.begin(), arrived.end());
  std::erase_if(merged.Inbox, [&](const FacebookGiftData& gift) {
    return holds(_cached->Inbox, gift) && !holds(_local->Inbox, gift);
  });
}

void PlayerDataMerge::MergeAskOrSendLives(const Dates& local, Dates& merged, const Dates& cached) {
  for (const auto& [friendId, time] : local) {
    if (int64_t* other = merged.Find(friendId)) {
      *other = std::max(*other, time);
    } else if (!cached.Contains(friendId)) {
      merged.Set(friendId, time);
    }
  }
}

void PlayerDataMerge::MergeIPlayerData(PlayerData& merged) const {
  const auto merge = [&](auto PlayerData::*record) {
    (merged.*record).Merge((*_local).*record, (*_cached).*record, (*_remote).*record);
  };
  merge(&PlayerData::StoryMissionSave);
  merge(&PlayerData::FacebookExtended);
  merge(&PlayerData::History);
  merge(&PlayerData::DiamondFragmentInventory);
  merge(&PlayerData::TimedRewardInventory);
  merge(&PlayerData::VideoAdsData);
  merge(&PlayerData::LiveOpsData);
  merge(&PlayerData::OtherTutorialProgressData);
  merge(&PlayerData::GDPR);
}
