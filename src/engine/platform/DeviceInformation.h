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
  /// Returns the English name of the system language, for example "German". Unknown languages: "English".
  static std::string Language();
  /// Returns whether `Language` can return this name.
  static bool IsLanguage(const std::string& name);
  /// For example "en_US".
  static std::string Locale();
  /// Random identifier, saved in the persistent folder.
  const std::string& DeviceId() const;
  NetworkState Network() const;
  /// Opens the address in the desktop's default program. Allows only http, https and mailto addresses, and
  /// files in the data and online folders. Returns false if the address was rejected or no program could be
  /// started. Calls onFailure in these cases and if opening fails later.
  bool OpenAddress(const std::string& address, const std::function<void()>& onFailure = nullptr);
  /// Copies the text to the clipboard.
  static void CopyText(const std::string& text);

 private:
  bool IsOwnPage(const std::string& address) const;
  bool StartBrowser(const std::string& address, const std::function<void()>& onFailure);

  Engine& _engine;
  std::string _version;
  /// Empty until the first use.
  mutable std::string _deviceId;
  /// Per-frame checks of the started browser processes, by process id.
  std::map<int, Subscription> _browsers;
};
