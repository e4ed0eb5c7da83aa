#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "framework/core/AnyValue.h"

using TranslationTable = OrderedMap<std::string, std::string>;
using TextArguments = std::vector<AnyValue>;

/// Formats an argument. Placeholders such as {0:one life|~ lives} or {0:no coins|one coin|~ coins} choose a
/// form by number; "~" is replaced by the number.
class PluralFormatter {
 public:
  static std::string Format(std::optional<std::string_view> format, const AnyValue& arg);
};

/// Text table of one language. Owned by the localization manager.
class Language {
 public:
  std::string LanguageName;

  Language(std::string name, TranslationTable table)
      : LanguageName(std::move(name)), _translationsTable(std::move(table)) {}
  /// Without arguments the text isn't formatted. Returns nothing for a missing key.
  std::optional<std::string> GetTranslation(const std::string& key, const TextArguments& args) const;

 private:
  TranslationTable _translationsTable;
};
