/*
 * Keeps the player's answer as an integer in the device preferences, so the enum's numbers must
 * not change.
 */
#include "context/OSNotification.h"

#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"

namespace {

NotificationPermission Kept() {
  return static_cast<NotificationPermission>(
      Engine::Current().GetPreferences().GetInt(OSNotification::PermissionKey));
}

}  // namespace

NotificationPermission OSNotification::GetPermission() {
  // Hides the difference between "not asked" and "accepted"; HasAnswered tells them apart.
  return HasAnswered() ? Kept() : NotificationPermission::ACCEPTED;
}

bool OSNotification::HasAnswered() {
  return Kept() != NotificationPermission::UNCHECKED;
}

void OSNotification::SetPermission(NotificationPermission permission) {
  // An unchanged answer costs no write and no save.
  if (permission == Kept()) return;
  Preferences& preferences = Engine::Current().GetPreferences();
  preferences.SetInt(PermissionKey, static_cast<int>(permission));
  preferences.Save();
}
