#pragma once

#include <cstdint>
#include <functional>
#include <string>

class Service;

struct HttpServerOptions {
  /// The network that is served: an IP address of this machine, or "0.0.0.0" for all.
  std::string Address = "127.0.0.1";
  /// 0: any free port.
  uint16_t Port = 8443;
  /// PEM files. Empty: plain HTTP, for a proxy or tests on the same machine.
  std::string KeyFile = {}, CertificateFile = {};
  /// Multiplies the number of connections that each address may open.
  double LimitFactor = 1;
  /// Contains the files that games download: see `IsPublicFile`.
  std::string Folder = {};
};

/// Serves "POST /<request>" with a JSON body, and "GET" for public files, until the program is asked to end.
/// Throws if the port is in use.
void ServeHttp(Service& service, const HttpServerOptions& options,
               const std::function<void(uint16_t port)>& onStarted);
