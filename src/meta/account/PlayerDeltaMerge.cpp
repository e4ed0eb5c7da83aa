#include "meta/account/PlayerDeltaMerge.h"

#include <algorithm>
#include <tuple>
#include <unordered_set>

#include "framework/values/TimeUtils.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"

namespace {

/// Finds the shares and payments that one document of a player has and another lacks.
struct Missing {
  const PlayerData& From;
  const PlayerData& In;
  /// Version of `From` that the server already had. Entries that are in `Sent` but not in `In` may have been
  /// dropped from `In`.
  const PlayerData& Sent;

  /// Calls action(id, share, known) for each share of which `In` has an older version or none. `known`
  /// contains the goods that the sums of `In` already include.
  template <class Action>
  void ForEachShare(const Action& action) const {
    for (const auto& [id, share] : From.RunShares) {
      RunShare known = In.RunShares.Get(id);
      if (known.Number == 0 && HasDropped(id)) known = Sent.RunShares.Get(id);
      if (share.Number <= known.Number) continue;
      for (const std::string& run : FindFolded(id)) known.Goods.Add(In.RunShares.Find(run)->Goods);
      action(id, share, known);
    }
  }
  /// Returns the runs that `In` still lists separately, but that `From` has combined in the share `fold`.
  std::vector<std::string> FindFolded(const std::string& fold) const {
    const std::string chain = RunId::ChainOf(fold);
    std::vector<std::string> runs;
    if (chain.empty() || fold != RunId::FoldOf(chain)) return runs;
    const int32_t begin = In.RunShares.Get(fold).Number, end = From.RunShares.Get(fold).Number;
    for (const auto& [id, share] : In.RunShares) {
      const auto run = RunId::Read(id);
      const bool isInRange = run && run->Chain == chain && run->Index >= begin && run->Index < end;
      if (isInRange && !From.RunShares.Contains(id)) runs.push_back(id);
    }
    return runs;
  }
  /// Returns whether `In` no longer lists the share, but includes the sent version in its sums.
  bool HasDropped(const std::string& id) const {
    const RunShare* sent = Sent.RunShares.Find(id);
    if (!sent) return false;
    const std::string chain = RunId::ChainOf(id);
    const auto run = RunId::Read(id);
    if (const RunShare* fold = In.RunShares.Find(RunId::FoldOf(chain)); fold && run)
      return run->Index < fold->Number;
    const auto isOfChain = [&](const auto& one) { return RunId::ChainOf(one.first) == chain; };
    const bool knowsChain = !chain.empty() && std::ranges::any_of(In.RunShares, isOfChain);
    return !knowsChain && sent->Time < In.SharesSince;
  }
  bool HasShares() const {
    bool has = From.SharesSince > In.SharesSince;
    ForEachShare([&](const auto&...) { has = true; });
    return has;
  }
  GoodsCount CountShares() const {
    GoodsCount goods;
    ForEachShare([&](const auto&, const RunShare& share, const RunShare& known) {
      goods.Add(share.Goods).Subtract(known.Goods);
    });
    return goods;
  }
  /// Returns whether `In` no longer lists the payment, but includes it in its sums. Previous versions of the
  /// game drop old payments without adding them to `SettledPayments`. `list` is the index in `PaidOnce`.
  bool HasDropped(const PaidRewards& payment, size_t list) const {
    const PaidRewards::List& payments = *In.PaidOnce()[list];
    return payments.size() >= PlayerData::MaxPayments && payment.Time <= payments.front().Time &&
           !PaidRewards::Has(payments, payment.Id) && PaidRewards::Has(*Sent.PaidOnce()[list], payment.Id);
  }
};

template <class T, class Id>
void KeepCommon(std::vector<T>& list, const std::vector<T>& other, const Id& idOf) {
  std::erase_if(list, [&](const T& one) {
    return std::ranges::none_of(other, [&](const T& two) { return idOf(one) == idOf(two); });
  });
}

/// Creates the common ancestor for a three-way merge with a server that was restored from a backup. Most
/// values are the server's, so that the device's values count as changes and are kept.
std::shared_ptr<const PlayerData> FindCommonAncestor(const PlayerData& cached, const PlayerData& remote) {
  const auto common = remote.Copy();
  // Changes of lives are identified by their time and amount.
  KeepCommon(common->LivesHistory, cached.LivesHistory,
             [](const LivesDelta& change) { return std::tuple(change.Timestamp, change.DeltaValue); });
  // The merge removes gifts and boxes that the device no longer has, because they count as used. If another
  // device has changed the server's document, gifts and boxes missing in `cached` may be new, so they are
  // kept.
  if (Missing{.From = remote, .In = cached, .Sent = remote}.HasShares()) {
    KeepCommon(common->Inbox, cached.Inbox, [](const FacebookGiftData& gift) { return gift.id; });
    KeepCommon(common->UnclaimedBoxes, cached.UnclaimedBoxes, [](const auto& box) { return box->Id; });
  }
  common->TimedRewardInventory = {};
  common->SentLifeDateByFriendID = {};
  common->AskLifeDateByFriendID = {};
  common->TutorialProgress = cached.TutorialProgress;
  common->OtherTutorialProgressData = cached.OtherTutorialProgressData;
  return common;
}

bool ContainsBox(const PlayerData& player, const std::string& id) {
  return PaidRewards::Has(player.ClaimedBoxes, id) || player.HasSettled(id) ||
         std::ranges::any_of(player.UnclaimedBoxes, [&](const auto& box) { return box->Id == id; });
}

/// Removes the contents of the box, because another box is kept for the same reward.
void EmptyBox(PlayerData& player, const PaidRewards& payment) {
  const auto claimed = std::ranges::find(player.ClaimedBoxes, payment.BoxId, &PaidRewards::Id);
  if (claimed != player.ClaimedBoxes.end()) {
    claimed->Rewards.clear();
  } else {
    PaidRewards empty;
    empty.Id = payment.BoxId;
    empty.Time = payment.Time;
    player.ClaimedBoxes = PaidRewards::Merge(std::move(player.ClaimedBoxes), {empty});
  }
}

/// Resolves payments with the same id that two devices made independently. If the devices created different
/// boxes, the one with the lower id is kept everywhere. `merged` has the payments of both documents.
void MergePayments(PlayerData& merged, const Missing& missing) {
  std::vector<PaidRewards> second;
  const auto lists = merged.PaidOnce();
  const auto from = missing.From.PaidOnce(), in = missing.In.PaidOnce(), sent = missing.Sent.PaidOnce();
  for (size_t i = 0; i < lists.size(); ++i) {
    std::erase_if(*lists[i], [&](const PaidRewards& payment) {
      if (!merged.HasSettled(payment.Id) && !missing.HasDropped(payment, i)) return false;
      const bool isNew = !PaidRewards::Has(*sent[i], payment.Id) && !PaidRewards::Has(*in[i], payment.Id);
      if (isNew && !payment.BoxId.empty() && !ContainsBox(missing.In, payment.BoxId))
        second.push_back(payment);
      return true;
    });
    for (PaidRewards& payment : *lists[i]) {
      const PaidRewards *one = PaidRewards::Find(*from[i], payment.Id),
                        *other = PaidRewards::Find(*in[i], payment.Id);
      if (!one || !other) continue;
      // Previous versions of the game don't store the payer.
      const int32_t payer = other->Payer != 0 ? other->Payer : one->Payer;
      if (one->BoxId != other->BoxId) {
        if (other->BoxId.empty() || (!one->BoxId.empty() && one->BoxId < other->BoxId)) std::swap(one, other);
        if (!one->BoxId.empty()) second.push_back(*one);
        payment = *other;
      } else if (lists[i] == &merged.ClaimedBoxes && (one->Rewards.empty() || other->Rewards.empty())) {
        payment.Rewards.clear();
      }
      payment.Payer = payer;
    }
  }
  for (const PaidRewards& payment : second) EmptyBox(merged, payment);
  std::erase_if(merged.UnclaimedBoxes, [&](const auto& box) {
    return PaidRewards::Has(merged.ClaimedBoxes, box->Id) || merged.HasSettled(box->Id);
  });
}

}  // namespace

bool PlayerDeltaMerge::HasArrived(const std::string& transaction) const {
  return std::ranges::any_of(_remote.LastTransactions,
                             [&](const auto& last) { return last.second == transaction; });
}

bool PlayerDeltaMerge::WasServerRestored() const {
  return _cached.Revision > _remote.Revision ||
         Missing{.From = _cached, .In = _remote, .Sent = _cached}.HasShares();
}

bool PlayerDeltaMerge::IsLocalBase() const {
  if (_local.SharesSince != _remote.SharesSince) return _local.SharesSince > _remote.SharesSince;
  // The newer document's sums are preferred, because an older document may lack goods from before shares were
  // introduced.
  return _cached.Revision >= _remote.Revision || WasServerRestored();
}

std::shared_ptr<PlayerData> PlayerDeltaMerge::Merge() const {
  const auto past = WasServerRestored() ? FindCommonAncestor(_cached, _remote) : nullptr;
  const auto merged = PlayerDataMerge(&_local, past ? past.get() : &_cached, &_remote).Merge();
  const std::unordered_set<int32_t> settled(merged->SettledPayments.begin(), merged->SettledPayments.end());
  std::ranges::copy_if(_local.SettledPayments, std::back_inserter(merged->SettledPayments),
                       [&](int32_t code) { return !settled.contains(code); });

  // Starts with the sums of one document, and adds the shares and payments that they don't include.
  const Missing toServer{.From = _local, .In = _remote, .Sent = _cached};
  const Missing toDevice{.From = _remote, .In = _local, .Sent = _remote};
  const bool isLocalBase = IsLocalBase();
  const Missing& missing = isLocalBase ? toDevice : toServer;
  MergePayments(*merged, missing);
  GoodsCount goods = GoodsCount::Of(missing.In);
  goods.Add(missing.CountShares()).Add(GoodsCount::Paid(*merged, missing.In));
  // Adds changes without a share, from a transaction of an older version of the game.
  if (!isLocalBase) goods.Add(GoodsCount::Uncounted(_cached, _local));
  goods.SetOn(*merged);

  toServer.ForEachShare([&](const std::string& id, const RunShare& share, const RunShare&) {
    for (const std::string& run : toServer.FindFolded(id)) merged->RunShares.Remove(run);
    merged->RunShares.Set(id, share);
  });
  merged->SharesSince = std::max(_local.SharesSince, _remote.SharesSince);
  return merged;
}

bool PlayerDeltaMerge::HasUnsentChanges(const PlayerData& merged) const {
  return Missing{.From = merged, .In = _remote, .Sent = _cached}.HasShares() || !merged.IsEqual(&_remote);
}

void PlayerDeltaMerge::Sign(PlayerData& merged, const std::string& device,
                            const std::string& transaction) const {
  // Upper limit for timestamps, later than any real time. Larger values come from damaged documents and could
  // overflow.
  constexpr int64_t latest = int64_t{1} << 50;
  merged.SharesSince = std::min(merged.SharesSince, latest);
  int64_t now = std::max(TimeUtils::GetTimeNowInMilliseconds(), merged.SharesSince);
  // The new time must be later than all others, even if another device's clock is fast.
  for (auto& [run, share] : merged.RunShares) {
    share.Time = std::min(share.Time, latest);
    now = std::max(now, share.Time + 1);
  }
  for (auto& [run, share] : merged.RunShares) {
    const auto isNews = [&, &id = run, number = share.Number](const PlayerData& player) {
      return player.RunShares.Get(id).Number != number;
    };
    if (isNews(_cached) && isNews(_remote)) share.Time = now;
  }
  FoldOldShares(merged.RunShares, merged.SharesSince, now);
  merged.LastTransactions.Set(device, transaction);
  merged.LastTransaction = transaction;
}
