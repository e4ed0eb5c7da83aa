/*
 * Carries described members from JSON to objects and back. An object's `Describe` drives
 * `JsonReader` or `JsonWriter`: a field or list item is entered, its value is visited at `Here()`,
 * and then it is left again, so `_stack` holds the way from the top to the current value. Each
 * successful enter needs its leave, or later values land in the wrong place. `ToAnyValue` and
 * `ToJson` convert untyped values, and `ReadSettings` joins parsing and reading.
 */
#include "engine/resources/JsonFields.h"

#include "engine/resources/ReadSettings.h"
#include "framework/core/Log.h"

namespace {
const Logger _log("Data");
}

void JsonReader::Complain(std::string_view what) const {
  std::string path;
  // Level 0 is the top and has no name. Entering "Items", then its item 2 and there "Name" gives
  // "Items[2].Name".
  for (size_t i = 1; i < _stack.size(); ++i) {
    const Level& level = _stack[i];
    path += level.Key.empty() ? fmt::format("[{}]", level.Index) : (path.empty() ? "" : ".") + level.Key;
  }
  _log.Error("{}{}{}: {}", _place, path.empty() ? "" : ": ", path, what);
}

bool JsonReader::EnterField(std::string_view key, bool) {
  const Json& here = Here();
  if (!here.is_object()) return false;
  const auto found = here.find(key);
  if (found == here.end()) return false;
  // Noted even if the value turns out not to fit, so that `Visit(Describable&)` doesn't call the
  // key unknown as well.
  _stack.back().Used.push_back(key);
  _stack.push_back({&*found, std::string(key), 0, {}});
  return true;
}

void JsonReader::ReportMissing(std::string_view key) {
  Complain(fmt::format("{} is needed and missing", key));
}

// Null leaves the member as it is without a message. The numbers and texts below do the same.
void JsonReader::Visit(bool& value) {
  if (Here().is_boolean()) {
    value = Here().get<bool>();
  } else if (!Here().is_null()) {
    Complain("should be true or false");
  }
}

void JsonReader::Visit(int64_t& value) {
  if (Here().is_number_integer()) {
    value = Here().get<int64_t>();
  } else if (!Here().is_null()) {
    Complain("should be a whole number");
  }
}

void JsonReader::Visit(int32_t& value) {
  // Starts with the old value, which comes back unchanged if the setting is null or no whole
  // number.
  int64_t wide = value;
  Visit(wide);
  if (wide < INT32_MIN || wide > INT32_MAX) return Complain("is too large a number");
  value = static_cast<int32_t>(wide);
}

void JsonReader::Visit(double& value) {
  if (Here().is_number()) {
    value = Here().get<double>();
  } else if (!Here().is_null()) {
    Complain("should be a number");
  }
}

void JsonReader::Visit(float& value) {
  double wide = value;
  Visit(wide);
  value = static_cast<float>(wide);
}

void JsonReader::Visit(std::string& value) {
  if (Here().is_string()) {
    value = Here().get<std::string>();
  } else if (!Here().is_null()) {
    Complain("should be a text");
  }
}

void JsonReader::Visit(AnyValue& value) {
  // Unlike the typed members, this one is overwritten by null and becomes empty.
  value = ToAnyValue(Here());
}

void JsonReader::Visit(Describable& value) {
  if (Here().is_null()) return;
  if (!Here().is_object()) return Complain("should be {...}");
  // `Describe` enters the fields it knows, which collects their keys in `Used` of this level. Keys
  // that are left over are reported below.
  value.Describe(*this);
  for (const auto& [key, unused] : Here().items()) {
    const auto& used = _stack.back().Used;
    if (std::find(used.begin(), used.end(), key) == used.end())
      Complain(fmt::format("unknown setting '{}'", key));
  }
}

size_t JsonReader::BeginList(size_t) {
  // The size comes from the data, not from the argument. Null and wrong types count as an empty
  // list.
  if (Here().is_array()) return Here().size();
  if (!Here().is_null()) Complain("should be a list");
  return 0;
}

void JsonReader::EnterItem(size_t index) {
  // The empty key marks a list item for `Complain`. The index must be below the size that
  // `BeginList` returned.
  _stack.push_back({&Here()[index], {}, index, {}});
}

std::vector<std::string> JsonReader::BeginMap() {
  std::vector<std::string> keys;
  if (!Here().is_object()) {
    if (!Here().is_null()) Complain("should be {...}");
    return keys;
  }
  for (const auto& [key, value] : Here().items()) keys.push_back(key);
  return keys;
}

std::shared_ptr<Describable> JsonReader::ReadObject(const DeclaredClass& declared) {
  if (Here().is_null()) return nullptr;
  auto object = declared.Make();
  if (object) {
    Visit(*object);
  } else {
    Complain("can't be given here");
  }
  return object;
}

void JsonReader::VisitEnum(int32_t& value, const char* const* names, size_t count) {
  std::string name;
  Visit(name);
  // Null or a wrong type leaves the name empty; `Visit` has already reported the latter.
  if (name.empty()) return;
  for (size_t i = 0; i < count; ++i) {
    if (name != names[i]) continue;
    // The position in the list is the value: with the names Left, Center and Right, "Center" gives
    // 1.
    value = static_cast<int32_t>(i);
    return;
  }
  Complain(fmt::format("should be one of: {}", fmt::join(names, names + count, ", ")));
}

void JsonWriter::Visit(AnyValue& value) {
  Here() = ToJson(value);
}

void JsonWriter::Visit(Describable& value) {
  Here() = Json::object();
  value.Describe(*this);
}

bool JsonWriter::EnterField(std::string_view key, bool isOmitted) {
  if (isOmitted) return false;
  // A new key may move its siblings in memory, but the stack points only to the enclosing values,
  // which stay in place.
  _stack.push_back(&Here()[std::string(key)]);
  return true;
}

size_t JsonWriter::BeginList(size_t count) {
  Here() = Json::array();
  Here().get_ref<Json::array_t&>().reserve(count);
  return count;
}

void JsonWriter::EnterItem(size_t) {
  Here().push_back(nullptr);
  _stack.push_back(&Here().back());
}

std::vector<std::string> JsonWriter::BeginMap() {
  Here() = Json::object();
  return {};
}

void JsonWriter::VisitEnum(int32_t& value, const char* const* names, size_t count) {
  // A number without a name writes nothing, so a value that was just entered stays null.
  if (value >= 0 && static_cast<size_t>(value) < count) Here() = names[value];
}

std::optional<Json> ParseJson(const std::string& file, const std::string& text) {
  try {
    return Json::parse(text, nullptr, true, true);
  } catch (const Json::exception& error) {
    _log.Error("{}: {}", file, error.what());
    return std::nullopt;
  }
}

AnyValue ToAnyValue(const Json& json) {
  switch (json.type()) {
    case Json::value_t::boolean:
      return json.get<bool>();
    case Json::value_t::number_integer:
    case Json::value_t::number_unsigned:
      return json.get<int64_t>();
    case Json::value_t::number_float:
      return json.get<double>();
    case Json::value_t::string:
      return json.get<std::string>();
    case Json::value_t::array: {
      AnyValue::List list;
      for (const Json& item : json) list.push_back(ToAnyValue(item));
      return list;
    }
    case Json::value_t::object: {
      AnyValue::Map map;
      for (const auto& [key, item] : json.items()) map.Set(key, ToAnyValue(item));
      return map;
    }
    default:
      return {};
  }
}

Json ToJson(const AnyValue& value) {
  return std::visit(
      [](const auto& held) -> Json {
        using T = std::decay_t<decltype(held)>;
        if constexpr (std::same_as<T, std::monostate>) {
          return nullptr;
        } else if constexpr (std::same_as<T, AnyValue::List>) {
          Json list = Json::array();
          for (const AnyValue& item : held) list.push_back(ToJson(item));
          return list;
        } else if constexpr (std::same_as<T, AnyValue::Map>) {
          Json map = Json::object();
          for (const auto& [key, item] : held) map[key] = ToJson(item);
          return map;
        } else {
          return held;
        }
      },
      value.Value);
}

bool ReadSettings(const std::string& file, const std::string& text, Describable& into) {
  const auto json = ParseJson(file, text);
  if (!json) return false;
  JsonReader(*json, file).Read(into);
  // True means that the text could be parsed. Members that didn't fit were only logged.
  return true;
}
