#pragma once

#include <cstdint>
#include <memory>
#include <string>

/// Scheduled notifications on the player's desktop. With systemd they are shown even if the game isn't
/// running. Pending and shown notifications are stored in a file. Nothing is shown without a notification
/// service. Main thread only.
class DesktopNotifications {
 public:
  explicit DesktopNotifications(const std::string& file);
  ~DesktopNotifications();
  DesktopNotifications(const DesktopNotifications&) = delete;
  DesktopNotifications& operator=(const DesktopNotifications&) = delete;

  /// Replaces an earlier notification with this id.
  void Schedule(int64_t delayMilliseconds, int id, const std::string& title, const std::string& message);
  /// Also removes a visible notification.
  void Cancel(int id);
  void CancelAll();
  /// Number of shown notifications that haven't been cancelled.
  int NotificationCount() const;
  /// Returns whether the desktop has a notification service.
  bool CheckPermission() const;

 private:
  class Notices;
  std::shared_ptr<Notices> _notices;
};
