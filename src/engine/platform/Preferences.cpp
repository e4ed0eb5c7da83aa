/*
 * Keeps a map of named values in memory, which is loaded from a JSON file on construction and
 * written as a whole by `Save`. The setters change only the map, so changes are lost unless `Save`
 * is called.
 */
#include "engine/platform/Preferences.h"

#include <filesystem>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"

namespace {
const Logger logger("Preferences");
}

Preferences::Preferences(std::string file) : _file(std::move(file)) {
  const auto text = TextResources::ReadFile(_file);
  // Having no file is normal, for example at the first start, and leaves the preferences empty.
  if (!text) return;
  std::string problem = "is no map of names";
  try {
    const AnyValue value = ParseJson(*text);
    if (const auto* values = value.As<AnyValue::Map>()) {
      _values = *values;
      return;
    }
  } catch (const JsonError& error) {
    problem = error.what();
  }
  std::error_code error;
  // Under its old name the file would be overwritten by the next `Save`. Valid JSON that is no map
  // also ends up here.
  std::filesystem::rename(_file, _file + ".broken", error);
  logger.Error("{} is kept as {}.broken, since it can't be read: {}", _file, _file, problem);
}

int Preferences::GetInt(const std::string& key, int otherwise) const {
  const auto* number = FindIn<int64_t>(_values, key);
  return number ? static_cast<int>(*number) : otherwise;
}

float Preferences::GetFloat(const std::string& key, float otherwise) const {
  const auto* number = FindIn<double>(_values, key);
  return number ? static_cast<float>(*number) : otherwise;
}

std::string Preferences::GetText(const std::string& key, const std::string& otherwise) const {
  const auto* text = FindIn<std::string>(_values, key);
  return text ? *text : otherwise;
}

bool Preferences::Save() const {
  const std::string text = WriteJson(AnyValue(_values), {.IsIndented = true}) + "\n";
  try {
    Disk::Local()->Write(_file, Bytes(text.begin(), text.end()));
    return true;
  } catch (const std::exception& error) {
    logger.Error("{}", error.what());
    return false;
  }
}
