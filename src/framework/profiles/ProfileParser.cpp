/*
 * Picks the concrete class for objects read from a profile and keeps the process-wide list of
 * converters. `ProfileReader` asks the first converter that claims the declared class and
 * otherwise falls back to `JsonReader`. `ContentReader` builds on it and collects unknown ids and
 * keys during the visit; `ReportUnknown` logs what has been collected, so it belongs after the
 * visit. Readers work on their own copy of a converter list, so later registrations don't affect
 * them.
 */
#include "framework/profiles/ProfileParser.h"

#include <spdlog/fmt/ranges.h>
#include <mutex>

#include "framework/profiles/ExtendableProfile.h"
#include "framework/profiles/ReadingFile.h"

namespace {

const Logger logger("ProfileParser");

std::mutex registryLock;

// Callers must hold `registryLock`. The list is built at first use, so registration during static
// initialization works too.
ConverterList& Registry() {
  static ConverterList converters;
  return converters;
}

/// "<file>: ", or empty if the text has no file.
std::string PlaceOfError() {
  const std::string file = ReadingFile::Name();
  return file.empty() ? "" : file + ": ";
}

}  // namespace

const BaseProfileConverter* ProfileReader::FindConverter(const DeclaredClass& declared) {
  // A null entry records that no converter claims the class, so the search isn't repeated for that
  // result either.
  const auto [entry, isNew] = _chosen.try_emplace(declared.Type, nullptr);
  if (isNew) {
    for (const auto& converter : _converters) {
      if (converter->Claims(declared)) {
        entry->second = converter.get();
        break;
      }
    }
  }
  return entry->second;
}

std::shared_ptr<Describable> ProfileReader::MakeObject(const DeclaredClass& declared,
                                                       const AnyValue::Map& data) {
  const BaseProfileConverter* converter = FindConverter(declared);
  if (!converter) return JsonReader::MakeObject(declared, data);
  std::shared_ptr<Describable> object = converter->CreateObject(declared, data);
  if (!object) {
    logger.Error("{}{} Json Error:{}", PlaceOfError(), converter->Name(),
                 WriteJson(data, {.IsIndented = true}));
  }
  return object;
}

void ContentReader::Add(const std::string& what) {
  Unknown& unknown = _unknown[what];
  if (unknown.Count++ == 0) unknown.FirstPlace = Place();
}

std::shared_ptr<Describable> ContentReader::MakeObject(const DeclaredClass& declared,
                                                       const AnyValue::Map& data) {
  std::shared_ptr<Describable> object = ProfileReader::MakeObject(declared, data);
  const std::string classId = TextIn(data, "ClassId");
  // The object still holds its default id here. A default of "element" accepts "element_cell" from
  // the data, but not "cell".
  const auto* profile = dynamic_cast<const ExtendableProfile*>(object.get());
  // Classes without an id of their own, such as profiles of board elements, accept every id.
  const bool isKnown = object && (!profile || classId.starts_with(profile->ClassId));
  // A missing id is reported only if no object could be made.
  if (object && (isKnown || classId.empty())) return object;
  const BaseProfileConverter* converter = FindConverter(declared);
  const std::vector<std::string> valid = converter ? converter->ListClassIds() : std::vector<std::string>();
  Add(fmt::format("ClassId \"{}\"{}", classId,
                  valid.empty() ? "" : fmt::format(" (valid: {})", fmt::join(valid, ", "))));
  return object;
}

void ContentReader::FoundUnknown(Describable&, AnyValue::Map members) {
  for (const auto& [key, value] : members) {
    // `MakeObject` has already checked the class id.
    if (!value.IsNone() && key != "ClassId") Add("key \"" + key + "\"");
  }
}

void ContentReader::ReportUnknown() const {
  for (const auto& [what, unknown] : _unknown) {
    // A key found three times is logged once, with "and 2 more places".
    logger.Warn("{}: unknown {} at {}{}", ReadingFile::Name(), what, unknown.FirstPlace,
                unknown.Count == 1 ? "" : fmt::format(" and {} more places", unknown.Count - 1));
  }
}

ConverterList ProfileParser::GetConverters() {
  std::lock_guard lock(registryLock);
  return Registry();
}

void ProfileParser::AddConverter(std::shared_ptr<const BaseProfileConverter> converter) {
  const BaseProfileConverter& added = *converter;
  std::lock_guard lock(registryLock);
  for (const auto& known : Registry()) {
    const BaseProfileConverter& other = *known;
    // Compares dynamic types, so instances of one converter template for different classes can
    // coexist. A second converter of the same type is dropped, even if its contents differ.
    if (typeid(other) == typeid(added)) return;
  }
  Registry().push_back(std::move(converter));
}

void ProfileParser::AddConverters(const ConverterList& converters) {
  for (const auto& converter : converters) AddConverter(converter);
}

void ProfileParser::LogFailure(std::string_view problem, std::string_view text) {
  logger.Error("{}{}/n({})", PlaceOfError(), problem, text);
}
