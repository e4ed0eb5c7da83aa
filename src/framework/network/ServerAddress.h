#pragma once

#include <string>

/// The address of a server as players get it, such as "https://192.168.1.5:8443/#KEY.CIRCLE". All parts after
/// the URL are optional.
struct ServerAddress {
  /// Without a slash at the end.
  std::string Url = {};
  /// SHA-256 of the server's public key, in URL-safe Base64. Replaces the certificate of an authority, which
  /// servers at home don't have. Empty: the usual verification.
  std::string Key = {};
  static constexpr size_t KeyLength = 43;
  /// Code with which new players join a circle of friends.
  std::string Circle = {};

  static ServerAddress Parse(const std::string& text);
  std::string ToText() const;
  /// Identifies the server, if possible also under a new address. Empty without a server. Secrets are only
  /// sent to the server that they belong to, since another one could use them to log in there.
  const std::string& Id() const { return Key.empty() ? Url : Key; }
  /// `http:` is only allowed for services on this machine.
  static bool IsAllowed(const std::string& url);
  /// Makes a request verify the server: by its key if there is one, else by its certificate.
  void Verify(void* curl) const;
};
