#include "framework/profiles/SavedDataReader.h"

#include <charconv>

#include "framework/core/Log.h"
#include "framework/core/UnknownMembers.h"

namespace {
const Logger _log("SavedData");
}

void SavedDataReader::Report(std::string_view problem) {
  _isWhole = false;
  _log.Error("{}", problem);
}

template <class T>
void SavedDataReader::VisitNumber(T& value) {
  if (const auto* text = Here().As<std::string>()) {
    T number = 0;
    const char* end = text->data() + text->size();
    const auto read = std::from_chars(text->data(), end, number);
    if (read.ec == std::errc() && read.ptr == end) {
      value = number;
      return;
    }
  }
  Try([&] { JsonReader::Visit(value); });
}

void SavedDataReader::Visit(Describable& value) {
  const auto* members = Here().As<AnyValue::Map>();
  if (!members) {
    if (!Here().IsNone()) Report("an object is expected at " + Place());
    return;
  }
  _taken.emplace_back();
  value.Describe(*this);
  const auto taken = std::move(_taken.back());
  _taken.pop_back();
  AnyValue::Map unknown;
  for (const auto& [key, member] : *members) {
    if (std::find(taken.begin(), taken.end(), &member) == taken.end()) unknown.Set(key, member);
  }
  if (!unknown.empty()) UnknownMembers::Keep(value, std::move(unknown));
}

bool SavedDataReader::EnterField(std::string_view key, FieldRule rule, bool isNone) {
  if (!JsonReader::EnterField(key, rule, isNone)) return false;
  if (!_taken.empty()) _taken.back().push_back(&Here());
  return true;
}

size_t SavedDataReader::BeginList(size_t count) {
  size_t found = 0;
  Try([&] { found = JsonReader::BeginList(count); });
  return found;
}

std::vector<std::string> SavedDataReader::BeginMap() {
  std::vector<std::string> keys;
  Try([&] { keys = JsonReader::BeginMap(); });
  return keys;
}

std::shared_ptr<Describable> SavedDataReader::ReadObject(const DeclaredClass& declared) {
  if (IsNoneHere()) return nullptr;
  const auto* data = Here().As<AnyValue::Map>();
  std::shared_ptr<Describable> object;
  if (data) {
    Try([&] { object = MakeObject(declared, *data); });
  } else {
    Report("an object is expected at " + Place());
  }
  if (object) Visit(*object);
  return object;
}

void SavedDataReader::VisitEnum(int32_t& value, const char* const* names, size_t count) {
  Try([&] { JsonReader::VisitEnum(value, names, count); });
}
