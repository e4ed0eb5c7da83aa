#pragma once

#include "framework/economy/RewardGrant.h"

struct MysteryBoxRewardResult;

/// A payment for something that is paid once: a task, an order, an event's step, a box. Two devices that are
/// offline may both pay it; they find out by the payment's id.
class PaidRewards : public Describable {
 public:
  using List = std::vector<PaidRewards>;

  /// The same on all devices.
  std::string Id;
  /// The box that contained the rewards, or empty. The rewards then count when that box is claimed.
  std::string BoxId;
  /// Empty for a claimed box that turned out to be a second one for the same thing.
  std::vector<RewardGrant> Rewards;
  /// When it was paid. 0 for older versions of the game.
  int64_t Time = 0;
  /// The code of the device that paid it, which also settles it: see `AccountData`. 0 until it is sent.
  int32_t Payer = 0;

  /// A short code for an id. Codes of old payments are kept for ever, and a player makes thousands.
  static int32_t CodeOf(const std::string& id);
  /// For a box that was opened for something that is paid once.
  static PaidRewards OfBox(std::string id, const MysteryBoxRewardResult& box);

  // Lists are sorted by time.
  /// The payment is made now.
  static void Add(List& list, PaidRewards payment);
  static bool Has(const List& list, const std::string& id) { return Find(list, id); }
  /// Null if the list doesn't have it.
  static const PaidRewards* Find(const List& list, const std::string& id);
  /// The payments of both lists. The first list's version is used for those that both have.
  static List Merge(List list, const List& other);

  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("BoxId", BoxId);
    fields("Rewards", Rewards);
    fields("Time", Time);
    fields("Payer", Payer);
  }
};
