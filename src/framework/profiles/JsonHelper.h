#pragma once

#include "framework/profiles/SavedDataReader.h"

/// Reads and writes save data as compact text without null members. If other threads change a value, the
/// caller must hold its lock or serialize a copy.
class JsonHelper {
 public:
  template <class T>
  static std::string SerializeObject(const T& value) {
    return WriteJson(value, {.OmitsNone = true});
  }

  /// Returns null if the text can't be read. Unreadable members are logged and skipped. `problem` receives
  /// the first error, if any.
  template <class T>
  static std::shared_ptr<T> DeserializeObject(std::string_view json, std::string* problem = nullptr) {
    return Deserialize<T>(json, ProfileParser::GetConverters(), problem);
  }
  template <class T>
  static std::shared_ptr<T> DeserializeObject(std::string_view json,
                                              std::shared_ptr<const BaseProfileConverter> converter) {
    return Deserialize<T>(json, {std::move(converter)});
  }
  /// Fills the target with all readable members.
  static void DeserializeObject(std::string_view json, Describable& target);

 private:
  template <class T>
  static std::shared_ptr<T> Deserialize(std::string_view json, ConverterList converters,
                                        std::string* problem = nullptr) {
    try {
      const AnyValue value = ParseJson(json);
      SavedDataReader reader(value, std::move(converters));
      std::shared_ptr<T> object;
      if constexpr (std::is_base_of_v<Describable, T>) {
        reader.Visit(object);
      } else {
        reader.Visit(*(object = std::make_shared<T>()));
      }
      if (problem && !reader.Problem().empty()) *problem = reader.Problem();
      return object;
    } catch (const std::exception& error) {
      LogFailure(error.what());
      if (problem) *problem = error.what();
      return nullptr;
    }
  }
  static void LogFailure(std::string_view problem);
};
