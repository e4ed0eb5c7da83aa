/*
 * Creates, finds and joins payments in lists that stay sorted by time. `Add` and `Merge` both use
 * `Insert`, which keeps the order, while only the id decides whether two payments are the same.
 */
#include "meta/player/PaidRewards.h"

#include <algorithm>

#include "framework/values/TimeUtils.h"
#include "meta/rewards/MysteryBoxRewardResult.h"

namespace {

void Insert(PaidRewards::List& list, PaidRewards payment) {
  // The list must already be sorted. A payment goes after those with the same time, so equal times
  // keep their order of insertion.
  list.insert(std::ranges::upper_bound(list, payment.Time, {}, &PaidRewards::Time), std::move(payment));
}

}  // namespace

int32_t PaidRewards::CodeOf(const std::string& id) {
  uint32_t hash = 2166136261u;
  // This is FNV-1a. The cast gives the same hash whether `char` is signed or not, so devices
  // agree.
  for (const char sign : id) hash = (hash ^ static_cast<unsigned char>(sign)) * 16777619u;
  return static_cast<int32_t>(hash);
}

PaidRewards PaidRewards::OfBox(std::string id, const MysteryBoxRewardResult& box) {
  PaidRewards payment;
  payment.Id = std::move(id);
  payment.BoxId = box.Id;
  payment.Rewards = box.Rewards;
  return payment;
}

void PaidRewards::Add(List& list, PaidRewards payment) {
  payment.Time = TimeUtils::GetTimeNowInMilliseconds();
  Insert(list, std::move(payment));
}

const PaidRewards* PaidRewards::Find(const List& list, const std::string& id) {
  const auto found = std::ranges::find(list, id, &PaidRewards::Id);
  return found == list.end() ? nullptr : &*found;
}

PaidRewards::List PaidRewards::Merge(List list, const List& other) {
  for (const PaidRewards& payment : other) {
    // Checking the growing list also skips ids that `other` contains twice.
    if (!Has(list, payment.Id)) Insert(list, payment);
  }
  return list;
}
