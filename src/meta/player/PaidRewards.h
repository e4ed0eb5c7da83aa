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
  /// When it was paid. 0 for older versions of the game.
  int64_t Time = 0;

  /// Is paid now. Only the latest ones stay.
  static void Add(List& list, PaidRewards payment);
  static bool Has(const List& list, const std::string& id);
  /// Whether the list is full of later ones: it doesn't hold this one any more.
  static bool HasDropped(const List& list, const PaidRewards& payment);
  /// Where the list holds this very payment, or null.
  static const PaidRewards* Find(const List& list, const PaidRewards& payment);
  /// What the device paid since the cache, and the other side, too.
  static List FindPaidTwice(const List& local, const List& cache, const List& remote);
  static List Merge(const List& local, const List& cache, const List& remote);

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("BoxId", BoxId);
    fields("Rewards", Rewards);
    fields("Time", Time);
  }
};
