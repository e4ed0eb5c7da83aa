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

/// The game's side of the support service: opens its screens, tells the people there who is asking, and knows
/// how many of their answers wait. Owned by the application context. Main thread.
class ZRKHelpshift {
 public:
  explicit ZRKHelpshift(std::shared_ptr<SupportClient> client);

  /// A new count of unread answers arrived.
  Signal<> NotificationListeners;
  // Told by the ads; none without them.
  std::function<std::string()> LastAdNetworks, AdLibraryVersion;

  /// Installs the service once. A step of the start.
  void Initialize();
  void RequestNotificationUpdate();
  int getNotificationCount() const { return _lastReceivedCount; }
  /// False when it can't be opened.
  bool OpenHelp();
  void OpenFeedbackConversation();
  /// What the people see of the player: his state, and words to sort him by.
  AnyValue::Map MetaDataWithTags(const std::vector<std::string>& tags) const;
  SupportClient& Client() const { return *_client; }

 private:
  std::shared_ptr<SupportClient> _client;
  /// An answer shows at once, also to a player who stays where he is.
  static constexpr float SecondsBetweenLooks = 3;
  std::optional<MaintenanceTimer> _looks;
  bool _isInstalled = false;
  int _lastReceivedCount = 0;
  Subscription _onCount, _onPause;
};
