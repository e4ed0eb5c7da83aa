/*
 * Fills an existing object from JSON text and logs exceptions instead of passing them on.
 */
#include "framework/profiles/JsonHelper.h"

namespace {
const Logger logger("JsonHelper");
}

void JsonHelper::DeserializeObject(std::string_view json, Describable& target) {
  try {
    // Invalid text throws here, before the target is touched.
    const AnyValue value = ParseJson(json);
    SavedDataReader reader(value, ProfileParser::GetConverters());
    reader.Visit(target);
  } catch (const std::exception& error) {
    LogFailure(error.what());
  }
}

void JsonHelper::LogFailure(std::string_view problem) {
  logger.Error("{}", problem);
}
