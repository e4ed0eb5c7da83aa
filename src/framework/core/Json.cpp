/*
 * Converts between JSON text, `AnyValue` trees and described objects. `ParseJson` lets the
 * library's parser send events to `ValueBuilder`, which grows the tree in place. `JsonReader` then
 * walks such a tree: entering a field or an item pushes its value to `_at` and its name to
 * `_path`, and leaving pops both, so that errors can tell their position. `JsonWriter` goes the
 * other way and appends to one string, where `_depth` and `_isFirst` decide on indentation and
 * commas.
 */
#include "framework/core/Json.h"

#include <spdlog/fmt/fmt.h>
#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "framework/core/UnknownMembers.h"

namespace {

/// Protects recursive functions from a stack overflow.
constexpr size_t MaxNesting = 200;

/// Builds the value during parsing.
class ValueBuilder : public nlohmann::json_sax<nlohmann::json> {
 public:
  AnyValue Root;
  // Filled before a handler returns false, so that `ParseJson` has a message to throw.
  std::string Problem;

  bool null() override { return Put({}); }
  bool boolean(bool value) override { return Put(value); }
  bool number_integer(number_integer_t value) override { return Put(int64_t{value}); }
  bool number_unsigned(number_unsigned_t value) override {
    // The tree holds whole numbers as `int64_t` only. 9223372036854775807 still fits, but
    // 9223372036854775808 becomes a double and may lose digits.
    if (value > static_cast<uint64_t>(std::numeric_limits<int64_t>::max()))
      return Put(static_cast<double>(value));
    return Put(static_cast<int64_t>(value));
  }
  bool number_float(number_float_t value, const string_t&) override { return Put(value); }
  bool string(string_t& value) override { return Put(std::move(value)); }
  bool binary(binary_t&) override { return false; }
  bool start_object(size_t) override { return Open(AnyValue::Map()); }
  bool start_array(size_t) override { return Open(AnyValue::List()); }
  bool end_object() override { return Close(); }
  bool end_array() override { return Close(); }
  bool key(string_t& value) override {
    // A nested object overwrites this key, but by then `Open` has already placed that object under
    // it.
    _key = std::move(value);
    return true;
  }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& error) override {
    Problem = error.what();
    return false;
  }

 private:
  bool Put(AnyValue value) {
    Place(std::move(value));
    return true;
  }
  bool Open(AnyValue value) {
    // With 200 lists or objects open, the next one is refused. Scalars don't count, because they
    // are never pushed.
    if (_open.size() >= MaxNesting) {
      Problem = "the text is nested too deeply";
      return false;
    }
    // Pushes the address inside the tree, not the local value, so that later items land in the
    // tree itself.
    _open.push_back(Place(std::move(value)));
    return true;
  }
  bool Close() {
    _open.pop_back();
    return true;
  }
  // Puts the value where the parser currently is: at the root, at the end of the open list, or
  // under the last key of the open object. Returns its final address, which `Open` needs.
  AnyValue* Place(AnyValue value) {
    if (_open.empty()) {
      Root = std::move(value);
      return &Root;
    }
    if (auto* list = std::get_if<AnyValue::List>(&_open.back()->Value)) {
      return &list->emplace_back(std::move(value));
    }
    AnyValue& member = std::get<AnyValue::Map>(_open.back()->Value)[_key];
    member = std::move(value);
    return &member;
  }

  // Only the innermost value grows, so the pointers to the outer ones stay valid.
  std::vector<AnyValue*> _open;
  std::string _key;
};

// Folds only A to Z, independently of the locale: 'A' is 65 and becomes 97, 'a'. Bytes of other
// letters must match exactly.
bool EqualIgnoringCase(std::string_view one, std::string_view two) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  return std::equal(one.begin(), one.end(), two.begin(), two.end(),
                    [&](char a, char b) { return lower(a) == lower(b); });
}

}  // namespace

AnyValue ParseJson(std::string_view text) {
  ValueBuilder builder;
  if (!nlohmann::json::sax_parse(text.begin(), text.end(), &builder)) throw JsonError(builder.Problem);
  return std::move(builder.Root);
}

std::string JsonReader::Place() const {
  // Starts with the keys that `EnterField` was given, not their spelling in the text.
  std::string place;
  for (const std::string& step : _path) place += "/" + step;
  return place.empty() ? "/" : place;
}

void JsonReader::Fail(std::string_view problem) const {
  throw JsonError(fmt::format("{} at {}", problem, Place()));
}

// Accepts doubles without a fraction too, so 3.0 is read as 3 while 3.5 fails. Below 9e15 a double
// still represents each whole number exactly, and the cast can't overflow. The range is checked
// last, for both sources.
int64_t JsonReader::WholeNumber(int64_t low, int64_t high) const {
  int64_t number = 0;
  if (const auto* whole = _at.back()->As<int64_t>()) {
    number = *whole;
  } else if (const auto* fraction = _at.back()->As<double>();
             fraction && *fraction == std::floor(*fraction) && std::abs(*fraction) < 9e15) {
    number = static_cast<int64_t>(*fraction);
  } else {
    Fail("a whole number is expected");
  }
  if (number < low || number > high) Fail("the number is out of range");
  return number;
}

double JsonReader::Number() const {
  if (const auto* whole = _at.back()->As<int64_t>()) return static_cast<double>(*whole);
  if (const auto* fraction = _at.back()->As<double>()) return *fraction;
  Fail("a number is expected");
}

void JsonReader::Visit(bool& value) {
  if (IsNoneHere()) return;
  const bool* read = _at.back()->As<bool>();
  if (!read) Fail("true or false is expected");
  value = *read;
}

void JsonReader::Visit(int32_t& value) {
  if (IsNoneHere()) return;
  using Limits = std::numeric_limits<int32_t>;
  value = static_cast<int32_t>(WholeNumber(Limits::min(), Limits::max()));
}

void JsonReader::Visit(int64_t& value) {
  if (IsNoneHere()) return;
  using Limits = std::numeric_limits<int64_t>;
  value = WholeNumber(Limits::min(), Limits::max());
}

void JsonReader::Visit(float& value) {
  if (IsNoneHere()) return;
  const double number = Number();
  // Checked before the cast, because a double such as 1e39 has no finite float.
  if (std::abs(number) > std::numeric_limits<float>::max()) Fail("the number is out of range");
  value = static_cast<float>(number);
}

void JsonReader::Visit(double& value) {
  if (!IsNoneHere()) value = Number();
}

void JsonReader::Visit(std::string& value) {
  // Unlike numbers and bools, a text has an empty state, so null resets it.
  if (IsNoneHere()) {
    value.clear();
    return;
  }
  const auto* text = _at.back()->As<std::string>();
  if (!text) Fail("a text is expected");
  value = *text;
}

void JsonReader::Visit(AnyValue& value) {
  value = *_at.back();
}

void JsonReader::Visit(Describable& value) {
  if (IsNoneHere()) return;
  if (!_at.back()->As<AnyValue::Map>()) Fail("an object is expected");
  value.Describe(*this);
}

// Takes a name or its index: with the names "Low" and "High", both "High" and 1 give 1. Names must
// match exactly. Numbers aren't compared with `count`, and null leaves the value alone, as `Visit`
// does for each number.
void JsonReader::VisitEnum(int32_t& value, const char* const* names, size_t count) {
  const auto* name = _at.back()->As<std::string>();
  if (!name) {
    Visit(value);
    return;
  }
  for (size_t i = 0; i < count; ++i) {
    if (*name == names[i]) {
      value = static_cast<int32_t>(i);
      return;
    }
  }
  Fail("unknown name " + *name);
}

bool JsonReader::EnterField(std::string_view key, FieldRule, bool) {
  // The current value must be an object, or `std::get` throws something other than a `JsonError`.
  // `Visit` checks this before it calls `Describe`.
  const auto& members = std::get<AnyValue::Map>(_at.back()->Value);
  const AnyValue* member = members.Find(std::string(key));
  if (!member) {
    // Runs only if the exact key is missing, so "id" wins over "ID" when both exist. Among several
    // inexact matches, the first one counts.
    for (const auto& [name, value] : members) {
      if (EqualIgnoringCase(name, key)) {
        member = &value;
        break;
      }
    }
  }
  // Nothing has been pushed yet, so `LeaveField` may only follow a call that returned true.
  if (!member) return false;
  _at.push_back(member);
  _path.emplace_back(key);
  return true;
}

void JsonReader::LeaveField() {
  _at.pop_back();
  _path.pop_back();
}

size_t JsonReader::BeginList(size_t) {
  if (IsNoneHere()) return 0;
  const auto* list = _at.back()->As<AnyValue::List>();
  if (!list) Fail("a list is expected");
  return list->size();
}

void JsonReader::EnterItem(size_t index) {
  // The index must be below the size that `BeginList` returned. The pointer refers to the parsed
  // tree, which the reader doesn't change.
  _at.push_back(&std::get<AnyValue::List>(_at.back()->Value)[index]);
  _path.push_back(std::to_string(index));
}

std::vector<std::string> JsonReader::BeginMap() {
  if (IsNoneHere()) return {};
  const auto* map = _at.back()->As<AnyValue::Map>();
  if (!map) Fail("an object is expected");
  return map->Keys();
}

std::shared_ptr<Describable> JsonReader::ReadObject(const DeclaredClass& declared) {
  if (IsNoneHere()) return nullptr;
  const auto* data = _at.back()->As<AnyValue::Map>();
  if (!data) Fail("an object is expected");
  std::shared_ptr<Describable> object = MakeObject(declared, *data);
  // A virtual call, so a derived reader also handles the objects behind shared pointers in its own
  // way.
  if (object) Visit(*object);
  return object;
}

std::shared_ptr<Describable> JsonReader::MakeObject(const DeclaredClass& declared, const AnyValue::Map&) {
  std::shared_ptr<Describable> object = declared.Make();
  if (!object) Fail("the class of the object is abstract");
  return object;
}

void JsonWriter::Open(char bracket) {
  _text += bracket;
  ++_depth;
  _isFirst = true;
}

// Must run before each item or key. It writes the comma for all but the first, then starts the
// line with two spaces per level, so four at depth 2.
void JsonWriter::Separate() {
  if (!_isFirst) _text += ',';
  _isFirst = false;
  if (_style.IsIndented) _text.append(1, '\n').append(2 * _depth, ' ');
}

void JsonWriter::Close(char bracket) {
  --_depth;
  // An empty list or object stays on one line, as "[]" or "{}".
  if (!_isFirst && _style.IsIndented) _text.append(1, '\n').append(2 * _depth, ' ');
  _text += bracket;
  // The container just closed is itself an item of the outer one, so the next item there needs a
  // comma.
  _isFirst = false;
}

void JsonWriter::WriteText(std::string_view text) {
  const bool isPlain = std::all_of(text.begin(), text.end(),
                                   [](char c) { return c >= ' ' && c < 127 && c != '"' && c != '\\'; });
  if (isPlain) {
    _text.append(1, '"').append(text).append(1, '"');
  } else {
    // Replaces invalid UTF-8, for which `dump` would otherwise throw.
    _text += nlohmann::json(text).dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
  }
}

void JsonWriter::Visit(bool& value) {
  _text += value ? "true" : "false";
}
void JsonWriter::Visit(int32_t& value) {
  _text += std::to_string(value);
}
void JsonWriter::Visit(int64_t& value) {
  _text += std::to_string(value);
}
void JsonWriter::Visit(double& value) {
  // The library keeps the fraction of whole doubles, so 1.0 isn't written as 1 and is parsed as a
  // double again. It writes NaN and infinities as null.
  _text += nlohmann::json(value).dump();
}

void JsonWriter::Visit(float& value) {
  // Converts the float's shortest text to a double, so that 0.1f is written as 0.1.
  char digits[64];
  const char* end = std::to_chars(digits, digits + sizeof digits, value).ptr;
  double number = value;
  std::from_chars(digits, end, number);
  Visit(number);
}

void JsonWriter::Visit(std::string& value) {
  WriteText(value);
}

void JsonWriter::Visit(AnyValue& value) {
  std::visit(
      [this](auto& held) {
        // An empty value has no `Visit` overload of its own. For the others, the type held selects
        // the overload.
        if constexpr (std::is_same_v<std::decay_t<decltype(held)>, std::monostate>) {
          WriteNone();
        } else {
          Visit(held);
        }
      },
      value.Value);
}

void JsonWriter::Visit(Describable& value) {
  Open('{');
  value.Describe(*this);
  if (const auto* unknown = UnknownMembers::Of(value)) {
    // Members that were kept as unknown when reading follow the described ones, inside the same
    // braces, so they aren't lost when the object is written again.
    for (const auto& [key, member] : *unknown) (*this)(key, const_cast<AnyValue&>(member));
  }
  Close('}');
}

void JsonWriter::VisitEnum(int32_t& value, const char* const* names, size_t count) {
  // A value without a name is written as a number, which `JsonReader::VisitEnum` also accepts.
  if (value >= 0 && static_cast<size_t>(value) < count) {
    WriteText(names[value]);
  } else {
    Visit(value);
  }
}

bool JsonWriter::EnterField(std::string_view key, FieldRule rule, bool isNone) {
  // Must return before `Separate`, or an omitted member would leave a comma behind.
  if (isNone && (_style.OmitsNone || rule == FieldRule::OmitNone)) return false;
  Separate();
  WriteText(key);
  _text += _style.IsIndented ? ": " : ":";
  return true;
}

size_t JsonWriter::BeginList(size_t count) {
  Open('[');
  return count;
}

std::vector<std::string> JsonWriter::BeginMap() {
  Open('{');
  // Only a reader finds keys in its data.
  return {};
}
