/*
 * Looks up a text by key and fills in its numbered placeholders. GetTranslation calls Fill only if
 * there are arguments. Fill passes each valid placeholder's argument to PluralFormatter::Format,
 * together with the part behind the colon, and Format chooses a form by number and inserts the
 * argument into it.
 */
#include "framework/localization/Language.h"

#include <charconv>

#include "framework/core/Text.h"

namespace {

// Booleans count as 1 and 0, so they can choose a form too. Other types give nothing.
std::optional<double> NumberOf(const AnyValue& value) {
  if (const auto* whole = value.As<int64_t>()) return static_cast<double>(*whole);
  if (const auto* isTrue = value.As<bool>()) return *isTrue ? 1 : 0;
  if (const auto* number = value.As<double>()) return *number;
  return std::nullopt;
}

/// Replaces placeholders such as {0} or {1:...} by the arguments; {{ and }} are literal braces. Invalid
/// placeholders are kept, so that mistakes are visible on the screen.
std::string Fill(std::string_view text, const TextArguments& args) {
  std::string filled;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    // Doubled braces are handled before placeholders, so "{{0}}" becomes "{0}" whatever the
    // arguments are.
    if ((c == '{' || c == '}') && i + 1 < text.size() && text[i + 1] == c) {
      filled += c;
      ++i;
      continue;
    }
    const size_t end = c == '{' ? text.find('}', i) : std::string_view::npos;
    if (end != std::string_view::npos) {
      const std::string_view inside = text.substr(i + 1, end - i - 1);
      size_t index = args.size();
      // For "{1:a|b}", `inside` is "1:a|b", the index becomes 1 and `format` is ":a|b", of which
      // Format receives "a|b".
      const auto [rest, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
      const std::string_view format = inside.substr(rest - inside.data());
      if (error == std::errc() && index < args.size() && (format.empty() || format[0] == ':')) {
        filled += PluralFormatter::Format(
            format.empty() ? std::nullopt : std::optional<std::string_view>(format.substr(1)), args[index]);
        i = end;
        continue;
      }
    }
    // For a brace that begins no valid placeholder, just the brace is copied here; the characters
    // behind it follow in the next rounds.
    filled += c;
  }
  return filled;
}

}  // namespace

std::string PluralFormatter::Format(std::optional<std::string_view> format, const AnyValue& arg) {
  const std::string argument = TextOf(arg);
  if (!format || format->find('|') == std::string_view::npos) return argument;
  std::string_view chosen = *format;
  if (const std::optional<double> number = NumberOf(arg)) {
    const std::vector<std::string_view> forms = Split<std::string_view>(*format, '|');
    // With two forms, the first is for 1 and the second for other numbers, including 0. With
    // three, "no coins|one coin|~ coins" gives "no coins" for 0, "one coin" for 1 and "7 coins"
    // for 7.
    if (forms.size() == 2) {
      chosen = forms[*number == 1 ? 0 : 1];
    } else {
      chosen = forms[*number == 0 ? 0 : *number == 1 ? 1 : 2];
    }
  }
  std::string text;
  for (char c : chosen) {
    if (c == '~') {
      text += argument;
    } else {
      text += c;
    }
  }
  return text;
}

std::optional<std::string> Language::GetTranslation(const std::string& key, const TextArguments& args) const {
  const std::string* text = _translationsTable.Find(key);
  if (!text) return std::nullopt;
  return args.empty() ? *text : Fill(*text, args);
}
