#pragma once

#include "framework/analytics/AttributesService.h"

/// Describes the player to the live-ops service, which uses it to select events. Contains personal data and
/// must not be sent to others. Owned by the application context.
class KQAttributesService : public AttributesService {
 public:
  static constexpr const char* Missing = "__NONE__";

 protected:
  void SendToProvider(const AnyValue::Map& data) override;
  std::vector<std::string> GetKeys() override;
  void PopulateData(AnyValue::Map& data) override;
  /// Converts empty values to none, so that the service deletes the attribute.
  void CleanData(AnyValue::Map& data) override;
};
