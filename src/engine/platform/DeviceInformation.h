#pragma once

#include <functional>
#include <map>
#include <string>

#include "framework/core/Signal.h"

class Engine;

enum class NetworkState { None, Mobile, Wifi };

/// Information about the device. Owned by the engine.
class DeviceInformation {
 public:
  explicit DeviceInformation(Engine& engine);

  /// Version of the application.
  const std::string& GetVersion() const { return _version; }
  /// Returns the system language as its English name, like the localization tables: "English".
  static std::string Language();
  /// For example "en_US".
  static std::string Locale();
  /// Constant for this device.
  const std::string& DeviceId() const;
  NetworkState Network() const;
  /// Opens the address in the default browser. Allows only http, https and mailto addresses and files of the
  /// game. Returns false if the address was rejected or no browser could be started. onFailure is called in
  /// these cases, too, and if opening fails later.
  bool OpenAddress(const std::string& address, const std::function<void()>& onFailure = nullptr);

 private:
  bool IsOwnPage(const std::string& address) const;
  bool StartBrowser(const std::string& address, const std::function<void()>& onFailure);

  Engine& _engine;
  std::string _version;
  /// Created on first use.
  mutable std::string _deviceId;
  /// Checks of the processes that are opening addresses, by process id.
  std::map<int, Subscription> _browsers;
};
