#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/localization/Language.h"

/// Turns the text tables into one tab-separated sheet for translators, and back: a row a key, a column a
/// language.
class JsonExcelParser {
 public:
  using Tables = OrderedMap<std::string, TranslationTable>;
  static constexpr char ColumnSplitter = '\t';
  static constexpr char RowSplitter = '\n';

  /// Nothing for a sheet without languages; throws when a language or key stands there twice.
  static std::optional<Tables> Parse(const std::string& data);
  static std::string Serialize(const Tables& input);
  static std::optional<Tables> ReadExcel(const std::string& path);
  static void WriteExcel(const std::string& path, const Tables& input);
  static std::vector<std::string> SanatizeRow(const std::string& input);
};
