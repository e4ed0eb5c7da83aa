#pragma once

#include <filesystem>
#include <string>

#include "sdk/recorder/Recorder.h"

/// Client of the attribution service, which finds out how players were acquired. Records events on the
/// device, which has its own id for this service. Main thread only.
class AttributionClient {
 public:
  enum class LogLevels { None = 0, Info = 3 };
  struct Configuration {
    LogLevels LogLevel = LogLevels::None;
    std::string AppId;
    bool RetrievesAttribution = false;
    bool IsAdTrackingLimited = false;
  };

  explicit AttributionClient(const std::filesystem::path& own);

  void Configure(Configuration configuration) { _configuration = std::move(configuration); }
  /// Sends the configuration once. Required before events.
  void Initialize();
  /// Throws before the initialisation.
  void SendEvent(const std::string& name);
  /// Empty before the initialisation.
  const std::string& DeviceId() const { return _deviceId; }

 private:
  std::filesystem::path _idFile;
  Recorder _records;
  Configuration _configuration;
  std::string _deviceId;
};
