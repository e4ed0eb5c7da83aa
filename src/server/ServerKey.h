#pragma once

#include <string>

/// The server's private key and certificate. The server creates them at its first start.
class ServerKey {
 public:
  /// Reads "server.key" and "server.crt" in the folder, or creates them. Throws if that fails.
  explicit ServerKey(const std::string& folder);

  std::string KeyFile, CertificateFile;
  /// See `ServerAddress::Key`.
  std::string Fingerprint;
};
