#pragma once

#include "framework/economy/RewardGrant.h"

/// What the player got for something that is paid once: a task, an order, a box. Two devices that don't hear
/// of each other may both pay it; by these they notice.
class PaidRewards : public Describable {
 public:
  using List = std::vector<PaidRewards>;

  /// Of what was paid, the same on all devices.
  std::string Id;
  /// The box that the rewards came in; empty without one.
  std::string BoxId;
  std::vector<RewardGrant> Rewards;

  /// Only the latest ones stay.
  static void Add(List& list, PaidRewards payment);
  static bool Has(const List& list, const std::string& id);
  /// Where the list holds this very payment, or null.
  static const PaidRewards* Find(const List& list, const PaidRewards& payment);
  /// What the device paid since the cache, and the other side, too.
  static List FindPaidTwice(const List& local, const List& cache, const List& remote);
  static List Merge(const List& local, const List& cache, const List& remote);

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("BoxId", BoxId);
    fields("Rewards", Rewards);
  }
};
