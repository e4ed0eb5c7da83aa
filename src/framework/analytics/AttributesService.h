#pragma once

#include <string>
#include <vector>

#include "framework/core/AnyValue.h"

/// Keeps the providers informed about the player: a snapshot of named attributes, taken whenever it is asked
/// for.
class AttributesService {
 public:
  AttributesService() { _instance = this; }
  virtual ~AttributesService() {
    if (_instance == this) _instance = nullptr;
  }

  /// The snapshot; empty without an instance.
  static AnyValue::Map Update(bool sendToProvider) {
    return _instance ? _instance->UpdateInternal(sendToProvider) : AnyValue::Map();
  }

 protected:
  virtual void SendToProvider(const AnyValue::Map& data) = 0;
  virtual std::vector<std::string> GetKeys() = 0;
  /// Fills in the values that are known.
  virtual void PopulateData(AnyValue::Map& data) = 0;
  /// Drops the attributes that turned out to have no value.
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
  static inline AttributesService* _instance = nullptr;
};
