#pragma once

#include "framework/profiles/Dto.h"

/// Whether the player was asked to rate the game, and what they said.
class RatingHistoryData : public PlayerRecord<RatingHistoryData> {
 public:
  bool PopupShouldTrigger = false;
  /// 0 for none, 1 for a low and 2 for a high one.
  int32_t RatingGiven = 0;
  /// The level after which the question came up.
  std::string Source;

  void Merge(const RatingHistoryData& local, const RatingHistoryData& cache,
             const RatingHistoryData& remote) override;
  void Describe(Fields& fields) override {
    fields("PopupShouldTrigger", PopupShouldTrigger);
    fields("RatingGiven", RatingGiven);
    fields("Source", Source);
  }
};
