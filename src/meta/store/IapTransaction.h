#pragma once

#include "framework/profiles/Dto.h"
#include "meta/store/Product.h"

/// What the phone's store gives for a payment.
struct IapReceipt {
  /// Tells one payment from all others.
  std::string OrderId;
  /// The store's own text, as it signed it.
  std::string PurchaseJson, Signature;

  void Describe(Fields& fields) {
    fields("OrderId", OrderId);
    fields("PurchaseJson", PurchaseJson);
    fields("Signature", Signature);
  }
};

/// One purchase with real money, from its start until it is delivered.
class IapTransaction : public PlayerRecord<IapTransaction> {
 public:
  std::shared_ptr<const ::Product> Product;
  std::string TransactionId;
  /// Game time in milliseconds at which it began.
  int64_t Timestamp = 0;
  /// There from the payment on, and kept until somebody knows for certain what it is worth.
  std::optional<IapReceipt> Receipt;

  // How it ended; not stored.
  std::string Error;
  bool IsPaid = false;
  bool IsSandbox = false;
  /// The back end has seen the receipt and found it good.
  bool IsVerified = false;

  bool WasSuccessful() const { return IsPaid && Product; }
  void Describe(Fields& fields) override {
    fields("Product", Product);
    fields("TransactionId", TransactionId);
    fields("Timestamp", Timestamp);
    fields("Receipt", Receipt, FieldRule::OmitNone);
  }
};
