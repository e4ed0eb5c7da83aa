#include "meta/player/PaidRewards.h"

#include <algorithm>

#include "framework/values/TimeUtils.h"

namespace {

constexpr size_t Kept = 100;

void Insert(PaidRewards::List& list, PaidRewards payment) {
  list.insert(std::ranges::upper_bound(list, payment.Time, {}, &PaidRewards::Time), std::move(payment));
  if (list.size() > Kept) list.erase(list.begin());
}

}  // namespace

bool PaidRewards::Has(const List& list, const std::string& id) {
  return std::ranges::count(list, id, &PaidRewards::Id) > 0;
}

void PaidRewards::Add(List& list, PaidRewards payment) {
  payment.Time = TimeUtils::GetTimeNowInMilliseconds();
  Insert(list, std::move(payment));
}

bool PaidRewards::HasDropped(const List& list, const PaidRewards& payment) {
  return list.size() >= Kept && payment.Time <= list.front().Time && !Has(list, payment.Id);
}

const PaidRewards* PaidRewards::Find(const List& list, const PaidRewards& payment) {
  const auto found = std::ranges::find(list, payment.Id, &PaidRewards::Id);
  // Two devices that both pay it open different boxes.
  return found == list.end() || found->BoxId != payment.BoxId ? nullptr : &*found;
}

PaidRewards::List PaidRewards::FindPaidTwice(const List& local, const List& cache, const List& remote) {
  List twice = local;
  std::erase_if(twice, [&](const PaidRewards& payment) {
    const bool isSameBox = !payment.BoxId.empty() && Find(remote, payment);
    return Has(cache, payment.Id) || !Has(remote, payment.Id) || isSameBox;
  });
  return twice;
}

PaidRewards::List PaidRewards::Merge(const List& local, const List& cache, const List& remote) {
  List merged = remote;
  for (const PaidRewards& payment : local) {
    if (!Has(cache, payment.Id) && !Has(remote, payment.Id)) Insert(merged, payment);
  }
  return merged;
}
