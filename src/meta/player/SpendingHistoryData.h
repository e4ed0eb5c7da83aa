#pragma once

#include "framework/profiles/Dto.h"

/// What the player got for coins.
class SpendingHistoryData : public PlayerRecord<SpendingHistoryData> {
 public:
  int32_t NumberOfMysteryBoxesCollected = 0;
  /// By the id of the reward.
  OrderedMap<std::string, int32_t> NumberOfRewardsPurchased;

  void Describe(Fields& fields) override {
    fields("NumberOfMysteryBoxesCollected", NumberOfMysteryBoxesCollected);
    fields("NumberOfRewardsPurchased", NumberOfRewardsPurchased);
  }
};
