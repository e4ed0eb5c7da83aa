#pragma once

#include <string>

#include "framework/network/ServerAddress.h"
#include "service/ServiceLink.h"

/// A connection to the program `server`, which stays open between requests.
class ServiceConnection : public ServiceLink {
 public:
  /// run: id of this run of the game. hasOwnTime: the game has a simulated time and ignores that of the
  /// server.
  ServiceConnection(ServerAddress address, std::string run, bool hasOwnTime = false);
  ~ServiceConnection() override;
  ServiceConnection(const ServiceConnection&) = delete;
  ServiceConnection& operator=(const ServiceConnection&) = delete;

  AnyValue::Map Ask(const std::string& name, const AnyValue::Map& said, const std::string& credentials,
                    std::chrono::seconds timeout) override;
  std::string FilesAddress() const override { return _address.Url; }

 private:
  void Wake() override;
  /// Throws OnlineFailure.
  void Perform();

  const ServerAddress _address;
  const std::string _run;
  const bool _hasOwnTime;
  void *_curl, *_multi;
};
