#include "meta/player/PaidRewards.h"

#include <algorithm>

#include "framework/values/TimeUtils.h"
#include "meta/rewards/MysteryBoxRewardResult.h"

namespace {

void Insert(PaidRewards::List& list, PaidRewards payment) {
  list.insert(std::ranges::upper_bound(list, payment.Time, {}, &PaidRewards::Time), std::move(payment));
}

}  // namespace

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
    if (!Has(list, payment.Id)) Insert(list, payment);
  }
  return list;
}
