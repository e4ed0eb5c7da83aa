#pragma once

#include <string>

class Engine;

enum class NetworkState { None, Mobile, Wifi };

/// What the device tells about itself. Owned by the engine.
class DeviceInformation {
 public:
  explicit DeviceInformation(Engine& engine);

  /// The application's version text.
  const std::string& Version() const { return _version; }
  /// The system language by its English name, as the localization tables are named: "English".
  static std::string Language();
  /// As "en_US".
  static std::string Locale();
  /// Stays the same on this device.
  const std::string& DeviceId() const;
  NetworkState Network() const;
  /// Opens the address in the player's browser. Only http, https and mailto addresses, and files
  /// that belong to the game; false when refused or when no browser could be started.
  bool OpenAddress(const std::string& address) const;

 private:
  bool IsOwnPage(const std::string& address) const;

  Engine& _engine;
  std::string _version;
  /// Made and kept at the first question.
  mutable std::string _deviceId;
};
