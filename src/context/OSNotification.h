#pragma once

enum class NotificationPermission { UNCHECKED = 0, ACCEPTED = 1, DECLINED = 2, DISABLED = 3 };

/// Whether the player lets the game send notifications. Kept on the device.
class OSNotification {
 public:
  static constexpr const char* PermissionKey = "NotificationsPermitted";

  /// Accepted until the player said something else.
  static NotificationPermission GetPermission();
  static bool HasAnswered();
  static void SetPermission(NotificationPermission permission);
};
