#include "meta/account/PlayerDeltaMerge.h"

#include <algorithm>
#include <tuple>

#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"
#include "meta/rewards/RewardIds.h"

namespace {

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
  if (cached.RunShares.Lacks(remote.RunShares)) {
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

}  // namespace

bool PlayerDeltaMerge::HasArrived(const std::string& transaction) const {
  return std::ranges::any_of(_remote.LastTransactions,
                             [&](const auto& last) { return last.second == transaction; });
}

bool PlayerDeltaMerge::WasServerRestored() const {
  return _cached.Revision > _remote.Revision || _remote.RunShares.Lacks(_cached.RunShares);
}

std::shared_ptr<PlayerData> PlayerDeltaMerge::Merge() const {
  const auto past = WasServerRestored() ? FindCommonAncestor(_cached, _remote) : nullptr;
  const auto merged = PlayerDataMerge(&_local, past ? past.get() : &_cached, &_remote).Merge();
  GoodsCount goods = GoodsCount::Recorded(*merged);
  if (!past && merged->Lives < LivesModule::GenerationMax) {
    // A device has lost more lives than its extra ones. Those that another device won don't refill them.
    const int64_t lives = std::max<int64_t>(merged->Lives, goods.Get(RewardIds::LivesUnrestricted));
    merged->Lives = static_cast<int32_t>(std::min<int64_t>(lives, LivesModule::GenerationMax));
    goods.Set(RewardIds::LivesUnrestricted, lives - merged->Lives);
  }
  goods.SetOn(*merged);
  std::erase_if(merged->UnclaimedBoxes,
                [&](const auto& box) { return merged->ClaimedBoxes.Contains(box->Id); });
  return merged;
}

bool PlayerDeltaMerge::HasUnsentChanges(const PlayerData& merged) const {
  return _remote.RunShares.Lacks(merged.RunShares) || !merged.IsEqual(&_remote);
}

void PlayerDeltaMerge::Sign(PlayerData& merged, const std::string& device, const std::string& transaction) {
  // Two offline devices may have spent the same coins. The player then has 0 instead of a negative amount,
  // and this share contains the difference.
  const GoodsCount waived = GoodsCount::Of(merged).Subtract(GoodsCount::Recorded(merged));
  if (!waived.IsZero()) merged.RunShares.Change(transaction).Goods = waived;
  merged.LastTransactions.Set(device, transaction);
  merged.LastTransaction = transaction;
}
