#pragma once

#include <cstdint>
#include <memory>
#include <string>

/// Notices on the player's desktop that come at a time of their own. The session of a desktop with systemd
/// shows them also when the game has ended; on others they come as long as it runs. What is still due and
/// what was shown is kept in a file. Without a notification service on the desktop, nothing is ever shown.
/// Main thread.
class DesktopNotifications {
 public:
  explicit DesktopNotifications(const std::string& file);
  ~DesktopNotifications();
  DesktopNotifications(const DesktopNotifications&) = delete;
  DesktopNotifications& operator=(const DesktopNotifications&) = delete;

  /// Takes the place of the earlier one of this id.
  void Schedule(int64_t delayMilliseconds, int id, const std::string& title, const std::string& message);
  /// Also takes away what is being shown.
  void Cancel(int id);
  void CancelAll();
  /// How many the player was shown and has not been rid of since.
  int NotificationCount() const;
  /// There is a service that shows them.
  bool CheckPermission() const;

 private:
  class Notices;
  std::shared_ptr<Notices> _notices;
};
