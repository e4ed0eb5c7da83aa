#include "meta/player/PaidRewards.h"

#include <algorithm>

namespace {

bool Holds(const PaidRewards::List& list, const PaidRewards& payment) {
  return std::ranges::count(list, payment.Id, &PaidRewards::Id) > 0;
}

}  // namespace

void PaidRewards::Add(List& list, PaidRewards payment) {
  constexpr size_t kept = 100;
  list.push_back(std::move(payment));
  if (list.size() > kept) list.erase(list.begin());
}

PaidRewards::List PaidRewards::FindPaidTwice(const List& local, const List& cache, const List& remote) {
  List twice = local;
  std::erase_if(twice,
                [&](const PaidRewards& payment) { return Holds(cache, payment) || !Holds(remote, payment); });
  return twice;
}

PaidRewards::List PaidRewards::Merge(const List& local, const List& cache, const List& remote) {
  List merged = remote;
  for (const PaidRewards& payment : local) {
    if (!Holds(cache, payment) && !Holds(remote, payment)) Add(merged, payment);
  }
  return merged;
}
