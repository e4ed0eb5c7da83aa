#pragma once

#include "framework/profiles/Dto.h"
#include "meta/store/Product.h"

/// Receipt of a payment from the device's store.
struct IapReceipt {
  /// Unique id of the payment.
  std::string OrderId;
  /// Original text and signature from the store.
  std::string PurchaseJson, Signature;

  void Describe(Fields& fields) {
    fields("OrderId", OrderId);
    fields("PurchaseJson", PurchaseJson);
    fields("Signature", Signature);
  }
};

/// A purchase with real money, from its start to its delivery.
class IapTransaction : public PlayerRecord<IapTransaction> {
 public:
  std::shared_ptr<const ::Product> Product;
  std::string TransactionId;
  /// Device time of the start, in milliseconds.
  int64_t Timestamp = 0;
  /// Set when the store reports the payment.
  std::optional<IapReceipt> Receipt;

  // Result; not stored.
  std::string Error;
  bool IsPaid = false;
  bool IsSandbox = false;
  /// The back end has verified the receipt. False if it rejected the receipt as already known.
  bool IsVerified = false;

  bool WasSuccessful() const { return IsPaid && Product; }
  void Describe(Fields& fields) override {
    fields("Product", Product);
    fields("TransactionId", TransactionId);
    fields("Timestamp", Timestamp);
    fields("Receipt", Receipt, FieldRule::OmitNone);
  }
};
