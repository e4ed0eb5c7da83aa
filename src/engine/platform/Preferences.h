#pragma once

#include <string>

#include "framework/core/AnyValue.h"

/// Small settings kept on the device, typed, written when asked. Owned by the engine.
class Preferences {
 public:
  /// A file that can't be read is logged and kept aside; the preferences then start empty.
  explicit Preferences(std::string file);

  bool Has(const std::string& key) const { return _values.Contains(key); }
  int GetInt(const std::string& key, int otherwise = 0) const;
  float GetFloat(const std::string& key, float otherwise = 0) const;
  std::string GetText(const std::string& key, const std::string& otherwise = "") const;
  void SetInt(const std::string& key, int value) { _values.Set(key, AnyValue(value)); }
  void SetFloat(const std::string& key, float value) { _values.Set(key, AnyValue(double{value})); }
  void SetText(const std::string& key, std::string value) { _values.Set(key, AnyValue(std::move(value))); }
  void Delete(const std::string& key) { _values.Remove(key); }
  void DeleteAll() { _values.Clear(); }
  /// False and a logged error when the disk refuses; the old file is whole then.
  bool Save() const;

 private:
  std::string _file;
  AnyValue::Map _values;
};
