/*
 * Gives access to the values of a result row by column name. One lookup ignores the case of names
 * and throws for unknown ones, and the other methods convert what it finds.
 */
#include "service/OnlineDatabase.h"

#include <strings.h>

#include <algorithm>

const OnlineValue& OnlineRow::At(const std::string& column) const {
  const auto name = std::ranges::find_if(*_names, [&](const std::string& one) {
    return strcasecmp(one.c_str(), column.c_str()) == 0;  // PostgreSQL returns names in lower case.
  });
  if (name == _names->end()) throw std::out_of_range("there is no column " + column);
  return _values[static_cast<size_t>(name - _names->begin())];
}

bool OnlineRow::IsNone(const std::string& column) const {
  return std::holds_alternative<std::monostate>(At(column).Value);
}

std::string OnlineRow::Text(const std::string& column) const {
  const auto& value = At(column).Value;
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
  return "";
}

// Unlike `Text`, this converts nothing: the text "12" gives 0, just as null does.
int64_t OnlineRow::Number(const std::string& column) const {
  const auto* number = std::get_if<int64_t>(&At(column).Value);
  return number ? *number : 0;
}
