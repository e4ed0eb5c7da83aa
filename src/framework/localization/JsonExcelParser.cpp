/*
 * Turns tables of translations into tab-separated text and back. The first row names the languages
 * and the first column holds the keys. A line break inside a text is written as a backslash and an
 * "n", because a real one would begin a new row. ReadExcel and WriteExcel put file access around
 * Parse and Serialize, and do nothing for an empty path.
 */
#include "framework/localization/JsonExcelParser.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "framework/core/Text.h"
#include "framework/resources/TextResources.h"

namespace {

std::string Replace(std::string text, std::string_view what, std::string_view with) {
  // Goes on behind the inserted text, so a replacement that contains the searched text isn't
  // replaced again.
  for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size()) {
    text.replace(at, what.size(), with);
  }
  return text;
}

}  // namespace

std::vector<std::string> JsonExcelParser::SanatizeRow(const std::string& input) {
  // Rows are split at "\n", so a sheet with "\r\n" line ends leaves a "\r" in the last cell of a
  // row.
  return Split(Replace(input, "\r", ""), ColumnSplitter);
}

std::optional<JsonExcelParser::Tables> JsonExcelParser::Parse(const std::string& data) {
  const std::vector<std::string> rows = Split(data, RowSplitter);
  const std::vector<std::string> header = SanatizeRow(rows[0]);
  if (header.size() <= 1) return std::nullopt;
  Tables tables;
  std::vector<std::string> languages;
  for (size_t column = 1; column < header.size(); ++column) {
    // Only the first word of a heading is the language: "de German" gives "de".
    languages.push_back(Split(header[column], ' ')[0]);
    if (!tables.Add(languages.back(), {})) throw std::invalid_argument("two columns for " + languages.back());
  }
  for (size_t row = 1; row < rows.size(); ++row) {
    const std::vector<std::string> cells = SanatizeRow(rows[row]);
    // Rows may be shorter or longer than the header; surplus cells are ignored. The key column has
    // no entry in `languages`, hence column - 1 below.
    for (size_t column = 1; column < std::min(cells.size(), header.size()); ++column) {
      if (cells[column].empty()) continue;
      if (!tables.At(languages[column - 1]).Add(cells[0], Replace(cells[column], "\\n", "\n"))) {
        throw std::invalid_argument("two rows for " + cells[0]);
      }
    }
  }
  return tables;
}

std::string JsonExcelParser::Serialize(const Tables& input) {
  std::string sheet = "key";
  // A key that just one language has still needs a row, so the keys of all tables are gathered
  // before the first row is written.
  OrderedMap<std::string, bool> keys;
  for (const auto& [language, table] : input) {
    sheet += ColumnSplitter + language;
    for (const auto& [key, text] : table) keys.Add(key, true);
  }
  for (const auto& [key, _] : keys) {
    sheet += RowSplitter + key;
    for (const auto& [language, table] : input)
      sheet += ColumnSplitter + Replace(table.Get(key), "\n", "\\n");
  }
  return sheet;
}

std::optional<JsonExcelParser::Tables> JsonExcelParser::ReadExcel(const std::string& path) {
  if (path.empty()) return std::nullopt;
  const auto text = TextResources::ReadFile(path);
  if (!text || text->empty()) return std::nullopt;
  return Parse(*text);
}

void JsonExcelParser::WriteExcel(const std::string& path, const Tables& input) {
  if (path.empty()) return;
  TextResources::WriteFile(path, Serialize(input));
}
