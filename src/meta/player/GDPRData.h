#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/MergeUtils.h"

/// The player's requests about personal data.
class GDPRData : public PlayerRecord<GDPRData> {
 public:
  /// Code for getting the result of the open request. Empty without one.
  std::string ActiveClaimCode;

  void Merge(const GDPRData& local, const GDPRData& cache, const GDPRData& remote) override {
    ActiveClaimCode =
        MergeUtils::MergeValue(local.ActiveClaimCode, cache.ActiveClaimCode, remote.ActiveClaimCode);
  }
  void Describe(Fields& fields) override { fields("ActiveClaimCode", ActiveClaimCode); }
};
