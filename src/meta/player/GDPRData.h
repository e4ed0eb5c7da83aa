#pragma once

#include "framework/profiles/Dto.h"

/// The player's requests about the data that is kept of them.
class GDPRData : public PlayerRecord<GDPRData> {
 public:
  /// Claims the answer to the open request; empty when there is none.
  std::string ActiveClaimCode;

  void Describe(Fields& fields) override { fields("ActiveClaimCode", ActiveClaimCode); }
};
