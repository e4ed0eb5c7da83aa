#pragma once

#include <optional>
#include <string>

#include "framework/core/Fields.h"

/// A change of the number of lives. Stored for merging documents.
class LivesDelta : public Describable {
 public:
  /// Game time in milliseconds. Together with the amount, identifies the change when documents are merged,
  /// unless it has a `Gift`.
  int64_t Timestamp = 0;
  int32_t NewValue = 0;
  int32_t DeltaValue = 0;
  std::string Source;
  /// Id of the friend's gift that contained the life. It counts once, even if two devices have accepted it.
  std::optional<std::string> Gift;

  LivesDelta() = default;
  LivesDelta(int64_t timestamp, int32_t newValue, int32_t deltaValue, std::string source,
             std::optional<std::string> gift = std::nullopt)
      : Timestamp(timestamp),
        NewValue(newValue),
        DeltaValue(deltaValue),
        Source(std::move(source)),
        Gift(std::move(gift)) {}
  void Describe(Fields& fields) override {
    fields("Timestamp", Timestamp);
    fields("NewValue", NewValue);
    fields("DeltaValue", DeltaValue);
    fields("Source", Source);
    fields("Gift", Gift, FieldRule::OmitNone);
  }
  bool operator==(const LivesDelta& other) const {
    return Timestamp == other.Timestamp && NewValue == other.NewValue && DeltaValue == other.DeltaValue &&
           Source == other.Source && Gift == other.Gift;
  }
};
