/*
 * Converts local paths to file URLs and back. The percent sign itself is encoded too, so
 * PathOfFileAddress restores exactly the path that FileAddress was given.
 */
#include "framework/network/AddressText.h"

#include <spdlog/fmt/fmt.h>

#include <charconv>

namespace {
constexpr std::string_view FileScheme = "file://";
}

std::string EscapeForAddress(std::string_view text, std::string_view kept) {
  constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";
  std::string escaped;
  for (const char c : text) {
    if (plain.find(c) != plain.npos || kept.find(c) != kept.npos) {
      escaped += c;
    } else {
      // Works byte by byte: a space becomes "%20", and a UTF-8 "é" becomes "%C3%A9". Without the
      // cast, bytes above 127 could be formatted as negative numbers.
      escaped += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
  }
  return escaped;
}

std::string FileAddress(std::string_view path) {
  return std::string(FileScheme) + EscapeForAddress(path, "/");
}

std::optional<std::string> PathOfFileAddress(std::string_view address) {
  if (!address.starts_with(FileScheme)) return std::nullopt;
  std::string path;
  for (size_t i = FileScheme.size(); i < address.size(); ++i) {
    const std::string_view code = address.substr(i, 3);
    unsigned char letter = 0;
    // The end pointer shows whether both digits were hexadecimal. In "%4G" just one is, so the
    // text is kept as it stands.
    if (code.size() == 3 && code[0] == '%' &&
        std::from_chars(&code[1], &code[1] + 2, letter, 16).ptr == &code[1] + 2) {
      path += static_cast<char>(letter);
      i += 2;
    } else {
      path += address[i];
    }
  }
  return path;
}
