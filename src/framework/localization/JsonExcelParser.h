#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/localization/Language.h"

/// Converts text tables to a tab-separated sheet for translators, and back. The sheet has one row per key and
/// one column per language.
class JsonExcelParser {
 public:
  using Tables = OrderedMap<std::string, TranslationTable>;
  static constexpr char ColumnSplitter = '\t';
  static constexpr char RowSplitter = '\n';

  /// Returns nothing for a sheet without languages. Throws for two columns of the same language, or two texts
  /// of the same key in one language.
  static std::optional<Tables> Parse(const std::string& data);
  static std::string Serialize(const Tables& input);
  static std::optional<Tables> ReadExcel(const std::string& path);
  static void WriteExcel(const std::string& path, const Tables& input);
  static std::vector<std::string> SanatizeRow(const std::string& input);
};
