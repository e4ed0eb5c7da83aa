#pragma once

#include "framework/profiles/Dto.h"
#include "meta/store/Product.h"

/// One purchase with real money, from its start until it is delivered.
class IapTransaction : public PlayerRecord<IapTransaction> {
 public:
  std::shared_ptr<const ::Product> Product;
  std::string TransactionId;
  /// Game time in milliseconds at which it began.
  int64_t Timestamp = 0;

  void Describe(Fields& fields) override {
    fields("Product", Product);
    fields("TransactionId", TransactionId);
    fields("Timestamp", Timestamp);
  }
};
