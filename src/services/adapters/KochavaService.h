#pragma once

#include <memory>

class AttributionClient;

/// Starts the attribution service on creation. Owned by the application context.
class KochavaService {
 public:
  explicit KochavaService(std::shared_ptr<AttributionClient> client);
  AttributionClient& Client() const { return *_client; }

 private:
  std::shared_ptr<AttributionClient> _client;
};
