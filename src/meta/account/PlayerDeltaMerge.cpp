#include "meta/account/PlayerDeltaMerge.h"

#include <algorithm>
#include <tuple>

#include "framework/values/TimeUtils.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"

namespace {

/// Calls with the id and both states of each share of which the other document knows less. `sent` has those
/// that a server is known to have had: the other document may have dropped them since.
template <class Action>
void ForEachMissing(const PlayerData& player, const PlayerData& other, const PlayerData& sent,
                    const Action& action) {
  for (const auto& [run, share] : player.DeviceShares) {
    const DeviceShare* known = other.DeviceShares.Find(run);
    if (!known) {
      known = sent.DeviceShares.Find(run);
      if (known && known->Time >= other.SharesSince) known = nullptr;
    }
    const DeviceShare none;
    if (!known) known = &none;
    if (share.Number > known->Number) action(run, share, *known);
  }
}

GoodsCount CountMissing(const PlayerData& player, const PlayerData& other, const PlayerData& sent) {
  GoodsCount goods;
  ForEachMissing(player, other, sent, [&](const auto&, const DeviceShare& share, const DeviceShare& known) {
    goods.Add(share.Goods).Add(known.Goods, -1);
  });
  return goods;
}

bool HasMoreThan(const PlayerData& player, const PlayerData& other, const PlayerData& sent) {
  bool has = player.SharesSince > other.SharesSince;
  ForEachMissing(player, other, sent, [&](const auto&...) { has = true; });
  return has;
}

template <class T, class Id>
void KeepCommon(std::vector<T>& list, const std::vector<T>& other, const Id& idOf) {
  std::erase_if(list, [&](const T& one) {
    return std::ranges::none_of(other, [&](const T& two) { return idOf(one) == idOf(two); });
  });
}

/// What both documents know, as if they had last agreed on it, but for the goods. What the other merges
/// rather take from the device than lose is as the server has it.
std::shared_ptr<PlayerData> FindCommonPast(const PlayerData& cached, const PlayerData& remote) {
  const auto common = remote.Copy();
  // Lost and won lives are known by their time.
  KeepCommon(common->LivesHistory, cached.LivesHistory,
             [](const LivesDelta& change) { return std::tuple(change.Timestamp, change.DeltaValue); });
  // Those that were claimed are known by their ids.
  KeepCommon(common->UnclaimedBoxes, cached.UnclaimedBoxes, [](const auto& box) { return box->Id; });
  // Gifts that the device doesn't have were used up, unless another one brought them meanwhile.
  if (HasMoreThan(remote, cached, remote))
    KeepCommon(common->Inbox, cached.Inbox, [](const FacebookGiftData& gift) { return gift.id; });
  const auto payments = common->PaidOnce();
  const auto known = cached.PaidOnce();
  for (size_t i = 0; i < payments.size(); ++i) {
    const PaidRewards::List remotes = *payments[i];
    std::erase_if(*payments[i], [&](const PaidRewards& payment) {
      return !PaidRewards::Find(*known[i], payment) && !PaidRewards::HasDropped(*known[i], payment);
    });
    std::ranges::copy_if(*known[i], std::back_inserter(*payments[i]), [&](const PaidRewards& payment) {
      return PaidRewards::HasDropped(remotes, payment);
    });
  }
  common->TimedRewardInventory = {};
  common->SentLifeDateByFriendID = {};
  common->AskLifeDateByFriendID = {};
  common->TutorialProgress = cached.TutorialProgress;
  common->OtherTutorialProgressData = cached.OtherTutorialProgressData;
  return common;
}

/// The longest ago go first. Only who stays away for that long, while the server goes back to a backup that
/// lacks his last share, loses that one: it can't be told from one that was dropped, and to take it for
/// missing would give others everything twice.
void DropOldShares(PlayerData& player) {
  constexpr size_t kept = 100;
  while (player.DeviceShares.size() > kept) {
    const auto oldest =
        std::ranges::min_element(player.DeviceShares, {}, [](const auto& one) { return one.second.Time; });
    player.SharesSince = std::max(player.SharesSince, oldest->second.Time + 1);
    player.DeviceShares.Remove(std::string(oldest->first));
  }
}

}  // namespace

bool PlayerDeltaMerge::HasArrived(const std::string& transaction) const {
  return std::ranges::any_of(_remote.LastTransactions,
                             [&](const auto& last) { return last.second == transaction; });
}

/// What both sides know, so that each of the goods counts once in the merge.
std::shared_ptr<const PlayerData> PlayerDeltaMerge::FindCommon() const {
  const auto common =
      HasMoreThan(_cached, _remote, _cached) ? FindCommonPast(_cached, _remote) : _cached.Copy();
  GoodsCount goods;
  // Whoever dropped more of the old shares has them all in the sums.
  if (_local.SharesSince <= _remote.SharesSince) {
    goods = GoodsCount::Of(_local);
    goods.Add(GoodsCount::Since(_cached, _local), -1)
        .Add(GoodsCount::PaidOnce(_local, *common), -1)
        .Add(CountMissing(_local, _remote, _cached), -1);
  } else {
    goods = GoodsCount::Of(_remote);
    goods.Add(GoodsCount::PaidOnce(_remote, *common), -1).Add(CountMissing(_remote, _local, _remote), -1);
  }
  goods.Add(GoodsCount::Of(*common), -1).GiveTo(*common);
  return common;
}

std::shared_ptr<PlayerData> PlayerDeltaMerge::Merge() const {
  const auto merged = PlayerDataMerge(&_local, FindCommon().get(), &_remote).Merge();
  ForEachMissing(_local, _remote, _cached,
                 [&](const std::string& run, const DeviceShare& share, const DeviceShare&) {
                   merged->DeviceShares.Set(run, share);
                 });
  merged->SharesSince = std::max(_local.SharesSince, _remote.SharesSince);
  return merged;
}

bool PlayerDeltaMerge::IsNews(const PlayerData& merged) const {
  return HasMoreThan(merged, _remote, _cached) || !merged.IsEqual(&_remote);
}

void PlayerDeltaMerge::Sign(PlayerData& merged, const std::string& device,
                            const std::string& transaction) const {
  int64_t now = std::max(TimeUtils::GetTimeNowInMilliseconds(), merged.SharesSince);
  // Another device's clock may be ahead.
  for (const auto& [run, share] : merged.DeviceShares) now = std::max(now, share.Time + 1);
  for (auto& [run, share] : merged.DeviceShares) {
    const auto isNews = [&, &id = run, number = share.Number](const PlayerData& player) {
      return player.DeviceShares.Get(id).Number != number;
    };
    if (isNews(_cached) && isNews(_remote)) share.Time = now;
  }
  DropOldShares(merged);
  merged.LastTransactions.Set(device, transaction);
  merged.LastTransaction = transaction;
}
