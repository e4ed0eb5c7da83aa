/*
 * Configures the attribution client and then initializes it, all in the constructor; the log level
 * is `Info` only if the device settings show debug information.
 */
#include "services/adapters/KochavaService.h"

#include "context/DeviceInfo.h"
#include "sdk/attribution/AttributionClient.h"
#include "services/adapters/ServiceKeys.h"

KochavaService::KochavaService(std::shared_ptr<AttributionClient> client) : _client(std::move(client)) {
  using LogLevels = AttributionClient::LogLevels;
  _client->Configure({.LogLevel = DeviceInfo::ShowDebug() ? LogLevels::Info : LogLevels::None,
                      .AppId = ServiceKeys::Attribution});
  _client->Initialize();
}
