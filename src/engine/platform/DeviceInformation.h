#pragma once

#include <functional>
#include <string>

#include "framework/core/Signal.h"

class Engine;

enum class NetworkState { None, Mobile, Wifi };

/// What the device tells about itself. Owned by the engine.
class DeviceInformation {
 public:
  explicit DeviceInformation(Engine& engine);

  /// The application's version text.
  const std::string& GetVersion() const { return _version; }
  /// The system language by its English name, as the localization tables are named: "English".
  static std::string Language();
  /// As "en_US".
  static std::string Locale();
  /// Stays the same on this device.
  const std::string& DeviceId() const;
  NetworkState Network() const;
  /// Opens the address in the player's browser. Only http, https and mailto addresses, and files
  /// that belong to the game; false when refused or when no browser could be started. The action also comes
  /// when it turns out later that none has opened.
  bool OpenAddress(const std::string& address, const std::function<void()>& onFailure = nullptr);

 private:
  bool IsOwnPage(const std::string& address) const;
  bool StartBrowser(const std::string& address, const std::function<void()>& onFailure);

  Engine& _engine;
  std::string _version;
  /// Made and kept at the first question.
  mutable std::string _deviceId;
  Subscription _browser;
};
