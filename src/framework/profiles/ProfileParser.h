#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/ObservantReader.h"
#include "framework/profiles/ProfileConverter.h"

/// Reads values whose objects' classes are chosen by a list of converters: for each declared class, the first
/// one that claims it.
class ProfileReader : public JsonReader {
 public:
  ProfileReader(const AnyValue& value, ConverterList converters)
      : JsonReader(value), _converters(std::move(converters)) {}

 protected:
  std::shared_ptr<Describable> MakeObject(const DeclaredClass& declared, const AnyValue::Map& data) override;

 private:
  ConverterList _converters;
  std::unordered_map<std::type_index, const BaseProfileConverter*> _chosen;
};

/// Reads content. Keys and class ids that this version doesn't know are ignored, with one warning each.
class ContentReader : public ObservantReader<ProfileReader> {
 public:
  using ObservantReader::ObservantReader;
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

/// What an import gives: an object, or null when the text could not be read. `T` may also be a list or map.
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

/// Reads and writes profiles. The game registers its converters once, at start-up; any thread may use them.
class ProfileParser {
 public:
  /// When set, every export is compact.
  static inline std::atomic<bool> CompressedFormatting = false;

  template <class T>
  static std::string ExportProfile(const T& profile, bool forceCompressedFormatting) {
    return WriteJson(profile, {.IsIndented = !CompressedFormatting && !forceCompressedFormatting});
  }

  /// Never throws: a text that can't be read is logged and gives null. An additional converter acts for the
  /// declared classes that no registered one claims.
  template <class T>
  static std::shared_ptr<T> ImportProfile(std::string_view parse,
                                          const ConverterList& additionalConvertors = {}) {
    ConverterList converters = GetConverters();
    converters.insert(converters.end(), additionalConvertors.begin(), additionalConvertors.end());
    return ImportProfileWith<T>(parse, std::move(converters));
  }
  /// The same with exactly these converters.
  template <class T>
  static std::shared_ptr<T> ImportProfileWith(std::string_view parse, ConverterList converters) {
    try {
      return ReadProfile<T>(parse, std::move(converters));
    } catch (const std::exception& error) {
      LogFailure(error.what(), parse);
      return nullptr;
    }
  }

  /// One entry a text; null for a text that can't be read.
  template <class T>
  static std::vector<std::shared_ptr<T>> ImportProfileSet(const std::vector<std::string>& parse,
                                                          const ConverterList& convertors = {}) {
    std::vector<std::shared_ptr<T>> profiles;
    for (const std::string& text : parse) profiles.push_back(ImportProfile<T>(text, convertors));
    return profiles;
  }

  static ConverterList GetConverters();
  /// A second converter of the same class is dropped.
  static void AddConverter(std::shared_ptr<const BaseProfileConverter> converter);
  static void AddConverters(const ConverterList& converters);

 private:
  static void LogFailure(std::string_view problem, std::string_view text);
};
