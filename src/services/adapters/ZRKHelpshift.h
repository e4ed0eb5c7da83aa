#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/Signal.h"
#include "framework/threading/MaintenanceTimer.h"

class SupportClient;

/// Adapter to the support service: opens its screens, provides information about the player, and counts
/// unread replies. Owned by the application context. Main thread only.
class ZRKHelpshift {
 public:
  explicit ZRKHelpshift(std::shared_ptr<SupportClient> client);

  /// The number of unread replies was updated.
  Signal<> NotificationListeners;
  // Installed by `GameContext`; optional.
  std::function<std::string()> LastAdNetworks, AdLibraryVersion;

  /// Installs the service, unless this was done before.
  void Initialize();
  void RequestNotificationUpdate();
  int getNotificationCount() const { return _lastReceivedCount; }
  /// Returns false if it can't be opened.
  bool OpenHelp();
  void OpenFeedbackConversation();
  /// Information about the player for support, with tags for filtering.
  AnyValue::Map MetaDataWithTags(const std::vector<std::string>& tags) const;
  SupportClient& Client() const { return *_client; }

 private:
  std::shared_ptr<SupportClient> _client;
  /// Polling interval for replies.
  static constexpr float SecondsBetweenPolls = 10;
  std::optional<MaintenanceTimer> _pollTimer;
  bool _isInstalled = false;
  int _lastReceivedCount = 0;
  Subscription _onCount, _onPause;
};
