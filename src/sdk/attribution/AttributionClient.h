#pragma once

#include <filesystem>
#include <string>

#include "sdk/recorder/Recorder.h"

/// The line to the attribution service, which learns what brought a player here. It records what it is told
/// on the device, and knows the device by an id of its own. Main thread.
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
  /// Tells the configuration once; only then events can follow.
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
