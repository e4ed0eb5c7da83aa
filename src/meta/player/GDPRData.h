#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/MergeUtils.h"

/// The player's requests about the data that is kept of them.
class GDPRData : public PlayerRecord<GDPRData> {
 public:
  /// Claims the answer to the open request; empty when there is none.
  std::string ActiveClaimCode;

  void Merge(const GDPRData& local, const GDPRData& cache, const GDPRData& remote) override {
    ActiveClaimCode =
        MergeUtils::MergeValue(local.ActiveClaimCode, cache.ActiveClaimCode, remote.ActiveClaimCode);
  }
  void Describe(Fields& fields) override { fields("ActiveClaimCode", ActiveClaimCode); }
};
