#include "engine/platform/Preferences.h"

#include <filesystem>
#include <fstream>

#include "engine/resources/JsonFields.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"

namespace {
const Logger _log("Preferences");
}

Preferences::Preferences(std::string file) : _file(std::move(file)) {
  const auto text = Resources::ReadFile(_file);
  if (!text) return;
  const auto json = ParseJson(_file, *text);
  if (json && json->is_object()) {
    _values = std::get<AnyValue::Map>(ToAnyValue(*json).Value);
    return;
  }
  std::error_code error;
  std::filesystem::rename(_file, _file + ".broken", error);
  _log.Error("{} can't be read and is kept as {}.broken", _file, _file);
}

int Preferences::GetInt(const std::string& key, int otherwise) const {
  const AnyValue* value = _values.Find(key);
  const int64_t* number = value ? value->As<int64_t>() : nullptr;
  return number ? static_cast<int>(*number) : otherwise;
}

float Preferences::GetFloat(const std::string& key, float otherwise) const {
  const AnyValue* value = _values.Find(key);
  const double* number = value ? value->As<double>() : nullptr;
  return number ? static_cast<float>(*number) : otherwise;
}

std::string Preferences::GetText(const std::string& key, const std::string& otherwise) const {
  const AnyValue* value = _values.Find(key);
  const std::string* text = value ? value->As<std::string>() : nullptr;
  return text ? *text : otherwise;
}

bool Preferences::Save() const {
  const std::string fresh = _file + ".new";
  std::error_code error;
  std::filesystem::create_directories(std::filesystem::path(_file).parent_path(), error);
  std::ofstream out(fresh, std::ios::binary);
  // A text that isn't UTF-8 is written with marks in place of the bad letters.
  out << ToJson(_values).dump(1, ' ', false, Json::error_handler_t::replace) << '\n';
  out.close();
  if (out) std::filesystem::rename(fresh, _file, error);
  if (out && !error) return true;
  _log.Error("{} can't be written", _file);
  return false;
}
