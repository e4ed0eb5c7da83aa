/*
 * Fills described objects from JSON text and logs faults instead of passing them on. `ReportHere`
 * adds the place inside the JSON, then `Report` puts the prefix in front.
 */
#include "engine/resources/SettingsReader.h"

#include "framework/core/Log.h"

namespace {
const Logger logger("Data");
}

void SettingsReader::Report(std::string_view problem) {
  logger.Error("{}: {}", _where, problem);
}

void SettingsReader::ReportHere(std::string_view problem) {
  Report(fmt::format("{} at {}", problem, Place()));
}

void SettingsReader::FoundUnknown(Describable&, AnyValue::Map members) {
  for (const auto& [key, unused] : members) ReportHere(fmt::format("unknown setting {}", key));
}

void SettingsReader::ReportMissing(std::string_view key) {
  ReportHere(fmt::format("{} is missing", key));
}

bool ReadSettings(const std::string& file, const std::string& text, Describable& into) {
  try {
    const AnyValue value = ParseJson(text);
    SettingsReader(value, file).Read(into);
    // Also reached when single settings were faulty or unknown, as those are only logged.
    return true;
  } catch (const JsonError& error) {
    logger.Error("{}: {}", file, error.what());
    return false;
  }
}
