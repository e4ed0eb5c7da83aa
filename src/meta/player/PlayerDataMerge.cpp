#include "meta/player/PlayerDataMerge.h"

#include <cmath>
#include <utility>

#include "framework/core/Json.h"
#include "framework/core/UnknownMembers.h"
#include "framework/values/Clock.h"
#include "meta/player/LivesModule.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/RewardIds.h"

namespace {

/// Returns whether the life was restored over time. Such changes aren't merged, because they are computed
/// from the other changes and the time.
bool GrewBack(const LivesDelta& change) {
  return change.Source == "regenerated";
}

using Changes = std::vector<LivesDelta>;

/// Upper limit for timestamps, later than any real time. Larger values come from damaged documents and could
/// overflow.
constexpr int64_t LatestTime = int64_t{1} << 50;

/// Computes lives like `LivesModule`.
struct LivesAndTimer {
  int64_t Lives, Started;

  explicit LivesAndTimer(const PlayerData& data) : LivesAndTimer(data.Lives, data.TimeRegenerationStarted) {}
  /// Ignores the timer if lives are full, since it may not have been stopped yet.
  LivesAndTimer(int64_t lives, int64_t started)
      : Lives(std::max<int64_t>(lives, 0)),
        Started(lives < LivesModule::GenerationMax ? std::clamp<int64_t>(started, 0, LatestTime) : 0) {}
  bool operator==(const LivesAndTimer&) const = default;

  bool IsFull() const { return Lives >= LivesModule::GenerationMax; }
  void GrowOne() {
    ++Lives;
    Started = IsFull() ? 0 : Started + LivesModule::LivesTimerMaxTimeInMiliSeconds;
  }
  void GrowUntil(int64_t time) {
    time = std::clamp<int64_t>(time, 0, LatestTime);
    while (!IsFull() && Started != 0 && time - Started > LivesModule::LivesTimerMaxTimeInMiliSeconds)
      GrowOne();
  }
  /// Applies the changes and recomputes the number of lives after each one.
  void Replay(Changes& changes) {
    for (LivesDelta& change : changes) {
      GrowUntil(change.Timestamp);
      Lives = std::clamp<int64_t>(Lives + change.DeltaValue, 0, std::numeric_limits<int32_t>::max());
      if (IsFull()) {
        Started = 0;
      } else if (Started == 0) {
        Started = std::clamp<int64_t>(change.Timestamp, 0, LatestTime);
      }
      change.NewValue = static_cast<int32_t>(Lives);
    }
  }
  /// Returns whether the other state is reached by time alone.
  bool LeadsTo(const LivesAndTimer& other) const {
    LivesAndTimer grown = *this;
    while (!grown.IsFull() && grown.Lives < other.Lives) grown.GrowOne();
    return grown.Lives == other.Lives && std::abs(grown.Started - other.Started) <= 1000;
  }
};

int64_t LivesBefore(const LivesDelta& change) {
  return int64_t{change.NewValue} - change.DeltaValue;
}

/// The changes that aren't in the other list.
Changes Without(Changes changes, const Changes& known) {
  // The resulting number is ignored, because changes of other devices in between alter it.
  const auto isSame = [](const LivesDelta& one, const LivesDelta& other) {
    if (one.Gift || other.Gift) return one.Gift == other.Gift;
    return one.Timestamp == other.Timestamp && one.DeltaValue == other.DeltaValue &&
           one.Source == other.Source;
  };
  std::erase_if(changes, [&](const LivesDelta& change) {
    return std::ranges::any_of(known, [&](const LivesDelta& other) { return isSame(change, other); });
  });
  return changes;
}

/// Takes the server's members of newer versions, and those that such a version has changed on this device
/// since the last sync.
void MergeUnknown(const Describable& local, const Describable& cached, const Describable& remote,
                  Describable& merged) {
  const AnyValue::Map *mine = UnknownMembers::Of(local), *known = UnknownMembers::Of(cached),
                      *theirs = UnknownMembers::Of(remote);
  if (!mine) return UnknownMembers::Copy(remote, merged);
  AnyValue::Map members = theirs ? *theirs : AnyValue::Map();
  for (const auto& [key, value] : *mine) {
    const AnyValue* before = known ? known->Find(key) : nullptr;
    if (!before || WriteJson(*before) != WriteJson(value)) members.Set(key, value);
  }
  UnknownMembers::Keep(merged, std::move(members));
}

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

/// Returns false, without changes, unless both have this class.
template <class Kind>
bool KeepBestOf(const NodeProgressProfile& local, NodeProgressProfile& merged) {
  const auto* one = dynamic_cast<const Kind*>(&local);
  auto* other = dynamic_cast<Kind*>(&merged);
  if (!one || !other) return false;
  KeepBest(*one, *other);
  return true;
}

void MergeNodes(const SagaMapProgressProfile::Nodes& local, SagaMapProgressProfile::Nodes& merged) {
  for (const auto& [node, progress] : local) {
    const auto stored = merged.Get(node);
    if (!stored) {
      merged.Set(node, progress.Copy());
    } else {
      if (!UnknownMembers::Of(*stored)) UnknownMembers::Copy(progress, *stored);
      KeepBestOf<LevelProgressProfile>(progress, *stored) ||
          KeepBestOf<GateProgressProfile>(progress, *stored) ||
          KeepBestOf<ShopProgressProfile>(progress, *stored);
    }
  }
  merged.ShareAll(local);
}

/// If both sides have reached the same node, keeps the device's values, which match its catalogue.
void MergeHighestNode(const SagaMapProgressProfile& local, SagaMapProgressProfile& merged) {
  const auto &highest = local.GetHighestNode(), &other = merged.GetHighestNode();
  if (!highest || (other && highest->CompareTo(*other) < 0)) return;
  merged.HighestNodeUnlocked = local.HighestNodeUnlocked;
  merged.HighestNodeElsewhere = local.HighestNodeElsewhere;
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
  merged->TimeLastOfferedSendLives =
      std::max(_local->TimeLastOfferedSendLives, _remote->TimeLastOfferedSendLives);
  MergeUniverses(*merged);
  MergeRailroadTutorial(_local->TutorialProgress, merged->TutorialProgress, _cached->TutorialProgress);
  MergeGifts(*merged);
  MergeInbox(*merged);
  MergeUnclaimedBoxes(*merged);
  MergeAskOrSendLives(_local->AskLifeDateByFriendID, merged->AskLifeDateByFriendID,
                      _cached->AskLifeDateByFriendID);
  MergeAskOrSendLives(_local->SentLifeDateByFriendID, merged->SentLifeDateByFriendID,
                      _cached->SentLifeDateByFriendID);
  MergeIPlayerData(*merged);
  merged->ClaimedBoxes.Merge(_local->ClaimedBoxes);
  merged->RunShares.Merge(_local->RunShares);
  return merged;
}

void PlayerDataMerge::MergeFacebook(PlayerData& merged) const {
  merged.HasPlayerReceivedFacebookConnectionBonus |= _local->HasPlayerReceivedFacebookConnectionBonus;
  merged.facebookId = MergeValue(_local->facebookId, _cached->facebookId, _remote->facebookId);
  merged.FacebookShortName =
      MergeValue(_local->FacebookShortName, _cached->FacebookShortName, _remote->FacebookShortName);
}

void PlayerDataMerge::MergeLives(PlayerData& merged) const {
  constexpr size_t kept = LivesModule::MaxHistory;
  const LivesAndTimer local(*_local), cached(*_cached), remote(*_remote);

  // The replay starts with the lives before the oldest change in the server's history, if they were full and
  // the history leads to the server's current lives. Otherwise it starts with the server's current lives,
  // without that history.
  LivesAndTimer lives = remote;
  Changes& history = merged.LivesHistory;
  std::erase_if(history, GrewBack);
  if (!history.empty()) {
    const LivesAndTimer start(LivesBefore(history.front()), 0);
    LivesAndTimer end = start;
    end.Replay(history);
    if (start.IsFull() && end.LeadsTo(remote)) {
      lives = start;
    } else {
      history.clear();
    }
  }
  const Changes mine = Without(_local->LivesHistory, _cached->LivesHistory);
  const Changes theirs = Without(_remote->LivesHistory, _cached->LivesHistory);
  std::ranges::copy_if(Without(mine, _remote->LivesHistory), std::back_inserter(history),
                       std::not_fn(GrewBack));
  std::ranges::stable_sort(history, {}, &LivesDelta::Timestamp);
  lives.Replay(history);
  if (history.size() > kept) {
    const auto isFirst = [](const LivesDelta& change) {
      return LivesBefore(change) >= LivesModule::GenerationMax;
    };
    history.erase(history.begin(), std::find_if(history.end() - kept, history.end(), isFirst));
  }

  if (mine.empty()) {
    lives = remote;
  } else if (remote == cached && std::ranges::all_of(theirs, GrewBack)) {
    lives = local;
  } else {
    lives.GrowUntil(mine.back().Timestamp);
  }
  // If lives are missing but the merged data has no timer, the device's timer is used, so that device and
  // server have the same value.
  if (!lives.IsFull() && lives.Started == 0) lives.Started = local.Started;
  // A start in the future means that the device's clock was set back. The device has then restarted the
  // timer.
  if (lives.Started > Clock::GetTime() && local.Started != 0) lives.Started = local.Started;
  merged.Lives = static_cast<int32_t>(lives.Lives);
  merged.TimeRegenerationStarted = lives.Started;
}

void PlayerDataMerge::MergeBoosters(PlayerData& merged) const {
  for (const auto& [booster, count] : _local->BoosterInventory) {
    merged.BoosterInventory.Set(booster, MergeInt(count, _cached->BoosterInventory.Get(booster),
                                                  _remote->BoosterInventory.Get(booster)));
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

void PlayerDataMerge::MergeGifts(PlayerData& merged) const {
  // Several weeks of a player with many friends. If an older gift comes again, for example after the server
  // was restored from a backup, it only restores another life.
  constexpr size_t kept = 1000;
  // In this order, since a device that was offline for long has older gifts than the server.
  merged.AcceptedGifts = _local->AcceptedGifts;
  merged.AcceptedGifts.Merge(_remote->AcceptedGifts);
  merged.AcceptedGifts.KeepLatest(kept);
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
    const bool isAnswered = holds(_cached->Inbox, gift) && !holds(_local->Inbox, gift);
    return isAnswered || merged.AcceptedGifts.Contains(gift.id.value_or(""));
  });
}

void PlayerDataMerge::MergeUnclaimedBoxes(PlayerData& merged) const {
  using Boxes = std::vector<MysteryBoxRewardResultPtr>;
  const auto holds = [](const Boxes& boxes, const MysteryBoxRewardResultPtr& box) {
    return std::any_of(boxes.begin(), boxes.end(), [&](const auto& other) { return other->Id == box->Id; });
  };
  Boxes& boxes = merged.UnclaimedBoxes;
  std::erase_if(boxes, [&](const auto& box) {
    return holds(_cached->UnclaimedBoxes, box) && !holds(_local->UnclaimedBoxes, box);
  });
  for (const auto& box : _local->UnclaimedBoxes) {
    if (!holds(_cached->UnclaimedBoxes, box) && !holds(boxes, box)) boxes.push_back(box);
  }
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
    MergeUnknown((*_local).*record, (*_cached).*record, (*_remote).*record, merged.*record);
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
  MergeUnknown(*_local, *_cached, *_remote, merged);
  const auto mergeUnknown = [&](auto... records) {
    (MergeUnknown(_local->History.*records, _cached->History.*records, _remote->History.*records,
                  merged.History.*records),
     ...);
  };
  mergeUnknown(&HistoryData::Social, &HistoryData::Game, &HistoryData::Spend, &HistoryData::Purchase,
               &HistoryData::AppRating);
}
