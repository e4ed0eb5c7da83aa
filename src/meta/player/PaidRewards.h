#pragma once

#include "framework/economy/RewardGrant.h"

struct MysteryBoxRewardResult;

/// Rewards that are granted only once: for a task, an order, an event's step or a box. If two offline devices
/// grant them independently, the identical id reveals this.
class PaidRewards : public Describable {
 public:
  using List = std::vector<PaidRewards>;

  /// Identical on all devices.
  std::string Id;
  /// The box that contained the rewards, or empty. The rewards then count when that box is claimed.
  std::string BoxId;
  /// Empty for a claimed box that was a duplicate for the same reward.
  std::vector<RewardGrant> Rewards;
  /// Time of the payment. 0 for older versions of the game.
  int64_t Time = 0;
  /// The code of the device that paid it, which also settles it: see `AccountData`. 0 until it is sent.
  int32_t Payer = 0;

  /// A short code for an id. Saves space, because the codes of thousands of old payments are kept
  /// permanently.
  static int32_t CodeOf(const std::string& id);
  /// Creates the payment of a box.
  static PaidRewards OfBox(std::string id, const MysteryBoxRewardResult& box);

  // Lists are sorted by time.
  /// The payment is made now.
  static void Add(List& list, PaidRewards payment);
  static bool Has(const List& list, const std::string& id) { return Find(list, id); }
  /// Null if the list doesn't contain it.
  static const PaidRewards* Find(const List& list, const std::string& id);
  /// Returns the union of both lists. For payments in both, the first list's version is used.
  static List Merge(List list, const List& other);

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("BoxId", BoxId);
    fields("Rewards", Rewards);
    fields("Time", Time);
    fields("Payer", Payer);
  }
};
