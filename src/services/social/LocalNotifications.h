#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/content/Content.h"
#include "framework/localization/LocalizedText.h"

class DesktopNotifications;
class PlayerManager;

/// A reminder. Its text is picked at random from TextOptions.
class LocalNotificationEntry {
 public:
  /// After the game went to the background or ended.
  int32_t DelayInHours = 0;
  std::vector<LocalizedText> TextOptions;
  void Describe(Fields& fields);
};

/// Times and texts of the reminders.
class LocalNotificationsProfile : public LiveOpsVariableProfile {
 public:
  static constexpr const char* CLASS_ID = "LocalNotificationsProfile";
  static constexpr const char* ContentVariableKey = "Notifications.Local";

  std::vector<LocalNotificationEntry> Schedule;
  std::vector<LocalizedText> HeartsRefilledTextOptions, DeliveryWarningTextOptions;
  /// Time between the warning and the end of the delivery.
  int64_t DeliveryWarningTimeSeconds = 0;

  LocalNotificationsProfile() : LiveOpsVariableProfile(CLASS_ID) {}
  void Describe(Fields& fields) override;
};

/// Schedules reminders when the game goes to the background or ends, and cancels them when the player
/// returns. Owned by the application context. Main thread only.
class LocalNotifications {
 public:
  static constexpr const char* TitleLocKey = "QUILLBAY";
  /// Key of the notification about refilled hearts. The reminders of the schedule use the next keys, followed
  /// by the delivery warning.
  static constexpr int HeartsKey = 0;
  /// Device preference with the ids of scheduled reminders.
  static constexpr const char* IdsKey = "OSNotificationIds";

  /// Both must outlive this object.
  LocalNotifications(DesktopNotifications& desktop, PlayerManager& player);

  /// Unix milliseconds; 0 without a delivery. Installed by GameContext.
  std::function<int64_t()> GetDeliveryEnd;
  /// Debug: seconds between reminders, except for the one about refilled hearts. 0: normal schedule.
  int DebugDelaySeconds = 0;
  /// Debug: false disables all reminders.
  bool IsOn = true;

  /// Cancels reminders of earlier runs. From then on, new ones are scheduled when the game goes to the
  /// background or ends.
  void InitializeService();
  bool CheckPermission() const;
  void ScheduleAll();
  void CancelAll();
  /// Returns whether reminders were shown before the game was started.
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
