#include "meta/account/PlayerDeltaMerge.h"

#include <algorithm>
#include <tuple>

#include "meta/account/AccountData.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerDataMerge.h"

namespace {

bool Knows(const PlayerData& player, const std::string& change) {
  return std::ranges::any_of(player.LastTransactions,
                             [&](const auto& last) { return last.second == change; }) ||
         player.HasSavedChange(change);
}

/// Calls with the id and both shares of each device of which the other document knows less.
template <class Action>
void ForEachMissing(const PlayerData& player, const PlayerData& other, const Action& action) {
  for (const auto& [device, share] : player.DeviceShares) {
    const DeviceShare known = other.DeviceShares.Get(device);
    if (share.Number > known.Number) action(device, share, known);
  }
}

bool HasMoreThan(const PlayerData& player, const PlayerData& other) {
  bool has = false;
  ForEachMissing(player, other, [&](const auto&...) { has = true; });
  return has;
}

template <class T, class Id>
void KeepCommon(std::vector<T>& list, const std::vector<T>& other, const Id& idOf) {
  std::erase_if(list, [&](const T& one) {
    return std::ranges::none_of(other, [&](const T& two) { return idOf(one) == idOf(two); });
  });
}

/// What both documents know, as if they had last agreed on it. What the other merges rather take from the
/// device than lose is as the server has it.
std::shared_ptr<const PlayerData> FindCommon(const PlayerData& cached, const PlayerData& remote) {
  const auto common = remote.Copy();
  GoodsCount goods = GoodsCount::Of(cached);
  goods.Add(GoodsCount::Of(remote), -1).Add(GoodsCount::PaidOnce(cached, remote), -1);
  ForEachMissing(cached, remote, [&](const std::string&, const DeviceShare& share, const DeviceShare& known) {
    goods.Add(share.Goods, -1).Add(known.Goods);
  });
  goods.GiveTo(*common);
  // Lost and won lives are known by their time.
  KeepCommon(common->LivesHistory, cached.LivesHistory,
             [](const LivesDelta& change) { return std::tuple(change.Timestamp, change.DeltaValue); });
  // Those that were claimed are known by their ids.
  KeepCommon(common->UnclaimedBoxes, cached.UnclaimedBoxes, [](const auto& box) { return box->Id; });
  // Gifts that the device doesn't have were used up, unless another one brought them meanwhile.
  if (HasMoreThan(remote, cached))
    KeepCommon(common->Inbox, cached.Inbox, [](const FacebookGiftData& gift) { return gift.id; });
  const auto payments = common->PaidOnce();
  const auto known = cached.PaidOnce();
  for (size_t i = 0; i < payments.size(); ++i) {
    std::erase_if(*payments[i],
                  [&](const PaidRewards& payment) { return !PaidRewards::Find(*known[i], payment); });
  }
  common->TimedRewardInventory = {};
  common->SentLifeDateByFriendID = {};
  common->AskLifeDateByFriendID = {};
  common->TutorialProgress = cached.TutorialProgress;
  common->OtherTutorialProgressData = cached.OtherTutorialProgressData;
  return common;
}

}  // namespace

bool PlayerDeltaMerge::HasArrived() const {
  return Knows(_remote, _delta.Id);
}

bool PlayerDeltaMerge::HasDouble(const std::string& device) const {
  const auto numberOf = [&](const PlayerData& player) { return player.DeviceShares.Get(device).Number; };
  return numberOf(_remote) > numberOf(*_delta.Cached) && _remote.LastTransactions.Get(device) != _delta.Id;
}

std::shared_ptr<PlayerData> PlayerDeltaMerge::Merge() const {
  std::shared_ptr<const PlayerData> common = _delta.Cached;
  const bool isOlder = HasMoreThan(*_delta.Cached, _remote);
  if (isOlder) common = FindCommon(*_delta.Cached, _remote);
  GoodsCount known;
  for (const SavedChange& change : _delta.Parts) {
    if (Knows(_remote, change.Id)) known.Add(change.Goods);
  }
  if (!known.empty()) {
    const auto more = common->Copy();
    known.GiveTo(*more);
    common = more;
  }
  auto merged = PlayerDataMerge(_delta.Local.get(), common.get(), &_remote).Merge();
  ForEachMissing(*_delta.Cached, _remote,
                 [&](const std::string& device, const DeviceShare& share, const DeviceShare&) {
                   merged->DeviceShares.Set(device, share);
                   merged->LastTransactions.Set(device, _delta.Cached->LastTransactions.Get(device));
                 });
  if (isOlder) {
    for (const SavedChange& change : _delta.Cached->SavedChanges) merged->AddSavedChange(change);
  }
  return merged;
}

bool PlayerDeltaMerge::IsNews(const PlayerData& merged) const {
  return HasMoreThan(merged, _remote) || !merged.IsEqual(&_remote);
}

void PlayerDeltaMerge::Sign(PlayerData& merged, const std::string& device) const {
  for (const SavedChange& part : _delta.Parts) {
    // The transaction's own goods are the device's share, as when it was first sent.
    merged.AddSavedChange(part.Id == _delta.Id ? SavedChange(part.Id, {}) : part);
  }
  GoodsCount goods = GoodsCount::Since(_remote, merged);
  ForEachMissing(merged, _remote,
                 [&](const std::string&, const DeviceShare& share, const DeviceShare& known) {
                   goods.Add(share.Goods, -1).Add(known.Goods);
                 });
  DeviceShare& share = merged.DeviceShares[device];
  share.Number = std::max(share.Number + 1, _delta.Number);
  share.Goods.Add(goods);
  merged.LastTransactions.Set(device, _delta.Id);
  merged.LastTransaction = _delta.Id;
}
