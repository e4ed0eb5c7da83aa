/*
 * Reads or creates the device's id and records a start with the configuration, then events.
 * Configure must come before Initialize, because the start is written only once and copies the
 * settings as they are then.
 */
#include "sdk/attribution/AttributionClient.h"

#include <stdexcept>

#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
#include "framework/values/Guid.h"

namespace {
const Logger logger("AttributionClient");
}

AttributionClient::AttributionClient(const std::filesystem::path& own)
    : _idFile(own / "attribution-id"), _records(own / "attribution.jsonl") {}

void AttributionClient::Initialize() {
  // A filled id also marks the client as initialised, so further calls write nothing.
  if (!_deviceId.empty()) return;
  _deviceId = TextResources::ReadFile(_idFile).value_or("");
  if (_deviceId.empty()) {
    _deviceId = MakeGuid();
    try {
      Disk::Local()->Write(_idFile, Bytes(_deviceId.begin(), _deviceId.end()));
    } catch (const std::exception& error) {
      // The new id still serves this run; the next start finds none and makes another.
      logger.Warn("the device's id isn't kept: {0}", error.what());
    }
  }
  _records.Write("start", {{"app", _configuration.AppId},
                           {"device", _deviceId},
                           {"log-level", static_cast<int>(_configuration.LogLevel)},
                           {"retrieves-attribution", _configuration.RetrievesAttribution},
                           {"limits-tracking", _configuration.IsAdTrackingLimited}});
}

void AttributionClient::SendEvent(const std::string& name) {
  if (_deviceId.empty()) throw std::logic_error("the attribution service isn't initialised");
  _records.Write("event", {{"event", name}});
}
