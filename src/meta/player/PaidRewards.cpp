#include "meta/player/PaidRewards.h"

#include <algorithm>

bool PaidRewards::Has(const List& list, const std::string& id) {
  return std::ranges::count(list, id, &PaidRewards::Id) > 0;
}

void PaidRewards::Add(List& list, PaidRewards payment) {
  constexpr size_t kept = 100;
  list.push_back(std::move(payment));
  if (list.size() > kept) list.erase(list.begin());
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
    if (!Has(cache, payment.Id) && !Has(remote, payment.Id)) Add(merged, payment);
  }
  return merged;
}
