#pragma once

#include "framework/profiles/Dto.h"

/// Requests for a rating and the player's answers.
class RatingHistoryData : public PlayerRecord<RatingHistoryData> {
 public:
  bool PopupShouldTrigger = false;
  /// 0: none, 1: low, 2: high.
  int32_t RatingGiven = 0;
  /// Level after which the player was asked.
  std::string Source;

  void Merge(const RatingHistoryData& local, const RatingHistoryData& cache,
             const RatingHistoryData& remote) override;
  void Describe(Fields& fields) override {
    fields("PopupShouldTrigger", PopupShouldTrigger);
    fields("RatingGiven", RatingGiven);
    fields("Source", Source);
  }
};
