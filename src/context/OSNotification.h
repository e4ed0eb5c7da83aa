#pragma once

enum class NotificationPermission { UNCHECKED = 0, ACCEPTED = 1, DECLINED = 2, DISABLED = 3 };

/// The player's permission for notifications. Stored on the device.
class OSNotification {
 public:
  static constexpr const char* PermissionKey = "NotificationsPermitted";

  /// Returns Accepted until the player has decided otherwise.
  static NotificationPermission GetPermission();
  static bool HasAnswered();
  static void SetPermission(NotificationPermission permission);
};
