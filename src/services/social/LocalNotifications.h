#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/content/Content.h"
#include "framework/localization/LocalizedText.h"

class DesktopNotifications;
class PlayerManager;

/// One reminder, with the texts of which the player sees one.
class LocalNotificationEntry {
 public:
  /// After the game went to the background.
  int32_t DelayInHours = 0;
  std::vector<LocalizedText> TextOptions;
  void Describe(Fields& fields);
};

/// When and with which words the game reminds the player of itself.
class LocalNotificationsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "LocalNotificationsProfile";
  static constexpr const char* ContentVariableKey = "Notifications.Local";

  std::vector<LocalNotificationEntry> Schedule;
  std::vector<LocalizedText> HeartsRefilledTextOptions, DeliveryWarningTextOptions;
  /// Before the end of a delivery.
  int64_t DeliveryWarningTimeSeconds = 0;

  LocalNotificationsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Reminds the player of the game while it isn't in front. Owned by the application context. Main thread
/// only.
class LocalNotifications {
 public:
  static constexpr const char* TitleLocKey = "QUILLBAY";
  /// The reminders follow in their order, and then the warning.
  static constexpr int HeartsKey = 0;
  /// The device remembers which ids are scheduled.
  static constexpr const char* IdsKey = "OSNotificationIds";

  /// Both must outlive it.
  LocalNotifications(DesktopNotifications& desktop, PlayerManager& player);

  /// Unix milliseconds; 0 without a delivery. Set by who tells the story.
  std::function<int64_t()> GetDeliveryEnd;
  /// For developers: the reminders come one after the other, so many seconds apart. 0: as they are meant.
  int DebugDelaySeconds = 0;
  /// For developers: off, nothing is scheduled.
  bool IsOn = true;

  /// At the start: takes back what an earlier run has left. From then on reminders are due whenever the game
  /// isn't in front.
  void InitializeService();
  bool CheckPermission() const;
  void ScheduleAll();
  void CancelAll();
  /// There was a notice on the desktop when the game was started.
  bool DidLaunchFromNotification() const { return _wasNoticed; }
  int NotificationCount() const;

 private:
  void ScheduleTimed();
  void ScheduleHearts();
  void ScheduleDeliveryWarning(int key);
  void Schedule(int key, const std::vector<LocalizedText>& options, int64_t delay);

  DesktopNotifications& _desktop;
  PlayerManager& _player;
  Content<LocalNotificationsProfile> _config;
  std::vector<std::string> _ids;
  const bool _wasNoticed;
  Subscription _pauses, _quit;
};
