#pragma once

#include "framework/economy/RewardGrant.h"

struct MysteryBoxRewardResult;

/// Rewards that are granted only once: for a task, an order, an event or a box. If two offline devices grant
/// them independently, the identical id reveals this.
class PaidRewards : public Describable {
 public:
  using List = std::vector<PaidRewards>;

  /// Identical on all devices.
  std::string Id;
  /// Id of the box that contains the rewards. They are counted when the box is claimed. Empty without a box.
  std::string BoxId;
  /// Empty for a claimed box that duplicates another device's box.
  std::vector<RewardGrant> Rewards;
  /// Device time of the payment in milliseconds.
  int64_t Time = 0;
  /// Code of the device that made the payment and will settle it: see `AccountData`. 0 until it is sent.
  int32_t Payer = 0;

  /// Returns a hash of the id. Old payments are stored as hashes to save space.
  static int32_t CodeOf(const std::string& id);
  /// Creates a payment whose rewards are in this box.
  static PaidRewards OfBox(std::string id, const MysteryBoxRewardResult& box);

  // Adds the payment with the current time. Lists are sorted by time.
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
