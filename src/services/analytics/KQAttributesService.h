#pragma once

#include "framework/analytics/AttributesService.h"

/// Sends the player's attributes to the live-ops service. They contain personal data and must not be sent to
/// other services. Owned by the application context.
class KQAttributesService : public AttributesService {
 public:
  static constexpr const char* Missing = "__NONE__";

 protected:
  void SendToProvider(const AnyValue::Map& data) override;
  std::vector<std::string> GetKeys() override;
  void PopulateData(AnyValue::Map& data) override;
  /// Converts empty texts to null. Unlike the base class, keeps null attributes.
  void CleanData(AnyValue::Map& data) override;
};
