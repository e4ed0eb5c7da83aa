#pragma once

#include "framework/profiles/ProfileParser.h"

/// Reads and writes save data: compact text, without the members that hold none. Whoever owns a value that
/// other threads change serializes it under its lock, or a copy of it.
class JsonHelper {
 public:
  template <class T>
  static std::string SerializeObject(const T& value) {
    return WriteJson(value, {.OmitsNone = true});
  }

  /// Null when the text can't be read.
  template <class T>
  static std::shared_ptr<T> DeserializeObject(std::string_view json) {
    return Deserialize<T>(json, ProfileParser::GetConverters());
  }
  template <class T>
  static std::shared_ptr<T> DeserializeObject(std::string_view json,
                                              std::shared_ptr<const BaseProfileConverter> converter) {
    return Deserialize<T>(json, {std::move(converter)});
  }
  /// Fills the target as far as the text can be read.
  static void DeserializeObject(std::string_view json, Describable& target);

 private:
  template <class T>
  static std::shared_ptr<T> Deserialize(std::string_view json, ConverterList converters) {
    try {
      return ReadProfile<T>(json, std::move(converters));
    } catch (const std::exception& error) {
      LogFailure(error.what());
      return nullptr;
    }
  }
  static void LogFailure(std::string_view problem);
};
