#pragma once

#include "framework/analytics/AttributesService.h"

/// Describes the player to the live-ops service, which chooses by it who gets which event. Holds personal
/// data: only the service may see it. Owned by the application context.
class KQAttributesService : public AttributesService {
 public:
  static constexpr const char* Missing = "__NONE__";

 protected:
  void SendToProvider(const AnyValue::Map& data) override;
  std::vector<std::string> GetKeys() override;
  void PopulateData(AnyValue::Map& data) override;
  /// What is empty is none, so that the service forgets what it knew.
  void CleanData(AnyValue::Map& data) override;
};
