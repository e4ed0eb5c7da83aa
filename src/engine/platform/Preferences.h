#pragma once

#include <string>

#include "framework/core/AnyValue.h"

/// Small typed settings of the device, saved on request. Owned by the engine.
class Preferences {
 public:
  /// If the file's content is invalid, logs an error, renames the file and starts without preferences.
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
  /// Logs an error and returns false if writing fails. The previous file is kept.
  bool Save() const;

 private:
  std::string _file;
  AnyValue::Map _values;
};
