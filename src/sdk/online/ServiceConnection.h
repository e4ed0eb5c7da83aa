#pragma once

#include <string>

#include "service/ServiceLink.h"

/// A connection to the program `server`, which stays open between requests.
class ServiceConnection : public ServiceLink {
 public:
  /// address: for example "https://games.example.org". run: id of this run of the game.
  ServiceConnection(std::string address, std::string run);
  ~ServiceConnection() override;
  ServiceConnection(const ServiceConnection&) = delete;
  ServiceConnection& operator=(const ServiceConnection&) = delete;

  AnyValue::Map Ask(const std::string& name, const AnyValue::Map& said, const std::string& credentials,
                    std::chrono::seconds timeout) override;
  std::string FilesAddress() const override { return _address; }

 private:
  void Wake() override;
  /// Throws OnlineFailure.
  void Perform();

  const std::string _address, _run;
  void *_curl, *_multi;
};
