#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/AnyValue.h"

using TranslationTable = OrderedMap<std::string, std::string>;
using TextArguments = std::vector<AnyValue>;

/// Writes one argument into a text. A placeholder {0:one life|~ lives} or {0:no coins|one coin|~ coins}
/// chooses a form by the number; "~" stands for the number.
class PluralFormatter {
 public:
  static std::string Format(std::optional<std::string_view> format, const AnyValue& arg);
};

/// The text table of one language. Owned by the localization manager.
class Language {
 public:
  std::string LanguageName;

  Language(std::string name, TranslationTable table)
      : LanguageName(std::move(name)), _translationsTable(std::move(table)) {}
  /// Without arguments, the text as it stands in the table. Nothing when the key is missing.
  std::optional<std::string> GetTranslation(const std::string& key, const TextArguments& args) const;

 private:
  TranslationTable _translationsTable;
};
