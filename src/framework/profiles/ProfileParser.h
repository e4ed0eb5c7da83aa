#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/UnknownKeyReader.h"
#include "framework/profiles/ProfileConverter.h"

/// Reads objects whose classes are selected by converters. For each declared class, the first matching
/// converter is used.
class ProfileReader : public JsonReader {
 public:
  ProfileReader(const AnyValue& value, ConverterList converters)
      : JsonReader(value), _converters(std::move(converters)) {}

 protected:
  std::shared_ptr<Describable> MakeObject(const DeclaredClass& declared, const AnyValue::Map& data) override;
  /// Returns null if no converter claims the class.
  const BaseProfileConverter* FindConverter(const DeclaredClass& declared);

 private:
  ConverterList _converters;
  std::unordered_map<std::type_index, const BaseProfileConverter*> _chosen;
};

/// Reads content. Ignores unknown keys. `ReportUnknown` logs one warning for each unknown key or class id.
class ContentReader : public UnknownKeyReader<ProfileReader> {
 public:
  using UnknownKeyReader::UnknownKeyReader;
  /// Logs the warnings, with the file and the first place of each.
  void ReportUnknown() const;

 protected:
  std::shared_ptr<Describable> MakeObject(const DeclaredClass& declared, const AnyValue::Map& data) override;
  void FoundUnknown(Describable& object, AnyValue::Map members) override;

 private:
  struct Unknown {
    std::string FirstPlace;
    int Count = 0;
  };
  void Add(const std::string& what);

  OrderedMap<std::string, Unknown> _unknown;
};

/// Throws if the text is invalid. Returns null for the JSON value null. `T` may also be a list or map.
template <class T>
std::shared_ptr<T> ReadProfile(std::string_view text, ConverterList converters) {
  const AnyValue value = ParseJson(text);
  ContentReader reader(value, std::move(converters));
  std::shared_ptr<T> object;
  if constexpr (std::is_base_of_v<Describable, T>) {
    reader.Visit(object);
  } else {
    if (value.IsNone()) return nullptr;
    object = std::make_shared<T>();
    reader.Visit(*object);
  }
  reader.ReportUnknown();
  return object;
}

/// Reads and writes profiles. Converters are registered at the start; afterwards any thread can use it.
class ProfileParser {
 public:
  /// Makes all exports compact.
  static inline std::atomic<bool> CompressedFormatting = false;

  template <class T>
  static std::string ExportProfile(const T& profile, bool forceCompressedFormatting) {
    return WriteJson(profile, {.IsIndented = !CompressedFormatting && !forceCompressedFormatting});
  }

  /// Returns null and logs an error if the text is invalid. Registered converters take precedence over
  /// additional ones.
  template <class T>
  static std::shared_ptr<T> ImportProfile(std::string_view parse,
                                          const ConverterList& additionalConvertors = {}) {
    ConverterList converters = GetConverters();
    converters.insert(converters.end(), additionalConvertors.begin(), additionalConvertors.end());
    return ImportProfileWith<T>(parse, std::move(converters));
  }
  /// Like `ImportProfile`, but only with these converters.
  template <class T>
  static std::shared_ptr<T> ImportProfileWith(std::string_view parse, ConverterList converters) {
    try {
      return ReadProfile<T>(parse, std::move(converters));
    } catch (const std::exception& error) {
      LogFailure(error.what(), parse);
      return nullptr;
    }
  }

  /// Returns one entry per text, null for invalid ones.
  template <class T>
  static std::vector<std::shared_ptr<T>> ImportProfileSet(const std::vector<std::string>& parse,
                                                          const ConverterList& convertors = {}) {
    std::vector<std::shared_ptr<T>> profiles;
    for (const std::string& text : parse) profiles.push_back(ImportProfile<T>(text, convertors));
    return profiles;
  }

  static ConverterList GetConverters();
  /// Does nothing if a converter of the same type is already registered.
  static void AddConverter(std::shared_ptr<const BaseProfileConverter> converter);
  static void AddConverters(const ConverterList& converters);

 private:
  static void LogFailure(std::string_view problem, std::string_view text);
};
