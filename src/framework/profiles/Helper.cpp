#include "framework/profiles/Helper.h"

namespace {

/// Returns the position after the string that begins with the quote at `start`, or 0 if it isn't closed.
size_t EndOfQuoted(std::string_view text, size_t start) {
  for (size_t i = start + 1; i < text.size(); ++i) {
    if (text[i] == '\\') {
      ++i;
    } else if (text[i] == '"') {
      return i + 1;
    }
  }
  return 0;
}

}  // namespace

std::string Helper::RemoveWhitespace(std::string_view data) {
  std::string compact;
  compact.reserve(data.size());
  bool mayHoldQuoted = true;
  for (size_t i = 0; i < data.size();) {
    if (data[i] == '"' && mayHoldQuoted) {
      if (const size_t end = EndOfQuoted(data, i)) {
        compact += data.substr(i, end - i);
        i = end;
        continue;
      }
      mayHoldQuoted = false;
    }
    const bool isSpace = data[i] == ' ' || (data[i] >= '\t' && data[i] <= '\r');
    if (!isSpace) compact += data[i];
    ++i;
  }
  return compact;
}
