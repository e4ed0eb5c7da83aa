#include "engine/resources/SettingsReader.h"

#include "framework/core/Log.h"

namespace {
const Logger _log("Data");
}

void SettingsReader::Log(std::string_view text) const {
  _log.Error("{}: {}", _where, text);
}

void SettingsReader::Report(std::string_view problem) const {
  Log(fmt::format("{} at {}", problem, Place()));
}

void SettingsReader::Visit(Describable& value) {
  const auto* members = Here().As<AnyValue::Map>();
  if (!members) {
    if (!Here().IsNone()) Report("an object is expected");
    return;
  }
  _known.emplace_back();
  value.Describe(*this);
  const auto known = std::move(_known.back());
  _known.pop_back();
  for (const auto& [key, unused] : *members) {
    if (std::find(known.begin(), known.end(), key) == known.end())
      Report(fmt::format("unknown setting {}", key));
  }
}

bool SettingsReader::EnterField(std::string_view key, FieldRule rule, bool isNone) {
  if (!_known.empty()) _known.back().emplace_back(key);
  return JsonReader::EnterField(key, rule, isNone);
}

void SettingsReader::ReportMissing(std::string_view key) {
  Report(fmt::format("{} is missing", key));
}

size_t SettingsReader::BeginList(size_t count) {
  size_t found = 0;
  Try([&] { found = JsonReader::BeginList(count); });
  return found;
}

std::vector<std::string> SettingsReader::BeginMap() {
  std::vector<std::string> keys;
  Try([&] { keys = JsonReader::BeginMap(); });
  return keys;
}

std::shared_ptr<Describable> SettingsReader::ReadObject(const DeclaredClass& declared) {
  std::shared_ptr<Describable> object;
  if (Here().IsNone()) return object;
  Try([&] { object = MakeObject(declared, {}); });
  if (object) Visit(*object);
  return object;
}

void SettingsReader::VisitEnum(int32_t& value, const char* const* names, size_t count) {
  Try([&] { JsonReader::VisitEnum(value, names, count); });
}

bool ReadSettings(const std::string& file, const std::string& text, Describable& into) {
  try {
    const AnyValue value = ParseJson(text);
    SettingsReader(value, file).Read(into);
    return true;
  } catch (const JsonError& error) {
    _log.Error("{}: {}", file, error.what());
    return false;
  }
}
