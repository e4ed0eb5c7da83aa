/*
 * Counts collected boxes and purchases per reward, with the purchases in a map that the getters
 * and the increment share.
 */
#pragma once

#include "framework/profiles/Dto.h"

/// Purchases with coins, and collected boxes.
class SpendingHistoryData : public PlayerRecord<SpendingHistoryData> {
 public:
  int32_t NumberOfMysteryBoxesCollected = 0;
  /// By reward id, or by product identifier for products without a reward.
  OrderedMap<std::string, int32_t> NumberOfRewardsPurchased;

  int32_t GetNumberOfRewardPurchased(const std::string& type) const {
    return NumberOfRewardsPurchased.Get(type);
  }
  // The first purchase of a type creates its entry. The amount isn't checked, so a negative one
  // lowers the count.
  void IncrementNumberOfRewardPurchased(const std::string& type, int32_t amount) {
    NumberOfRewardsPurchased[type] += amount;
  }
  // Lives are sold under two reward ids: 3 of one and 2 of the other give 5.
  int32_t GetNumberOfLivesPurchased() const {
    return GetNumberOfRewardPurchased("lives_regeneratable") +
           GetNumberOfRewardPurchased("lives_unrestricted");
  }

  void Merge(const SpendingHistoryData& local, const SpendingHistoryData& cache,
             const SpendingHistoryData& remote) override;
  void Describe(Fields& fields) override {
    fields("NumberOfMysteryBoxesCollected", NumberOfMysteryBoxesCollected);
    fields("NumberOfRewardsPurchased", NumberOfRewardsPurchased);
  }
};
