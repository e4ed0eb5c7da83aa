#pragma once

#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Services.h"

/// Collects the player's attributes on request, and can send them to a provider.
class AttributesService {
 public:
  virtual ~AttributesService() = default;

  /// Returns the current attributes, or an empty map without an instance.
  static AnyValue::Map Update(bool sendToProvider) {
    auto* service = Services::Get<AttributesService>();
    return service ? service->UpdateInternal(sendToProvider) : AnyValue::Map();
  }

 protected:
  virtual void SendToProvider(const AnyValue::Map& data) = 0;
  virtual std::vector<std::string> GetKeys() = 0;
  /// Adds all known values.
  virtual void PopulateData(AnyValue::Map& data) = 0;
  /// Removes attributes without a value, by default.
  virtual void CleanData(AnyValue::Map& data) {
    for (const std::string& key : data.Keys()) {
      if (data.Find(key)->IsNone()) data.Remove(key);
    }
  }

 private:
  AnyValue::Map UpdateInternal(bool sendToProvider) {
    AnyValue::Map data;
    for (const std::string& key : GetKeys()) data.Set(key, "_missing_");
    PopulateData(data);
    CleanData(data);
    if (sendToProvider) SendToProvider(data);
    return data;
  }
};
