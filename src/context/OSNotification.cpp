#include "context/OSNotification.h"

#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"

NotificationPermission OSNotification::GetPermission() {
  const auto kept =
      static_cast<NotificationPermission>(Engine::Current().GetPreferences().GetInt(PermissionKey));
  return kept == NotificationPermission::UNCHECKED ? NotificationPermission::ACCEPTED : kept;
}

void OSNotification::SetPermission(NotificationPermission permission) {
  if (permission == GetPermission()) return;
  Preferences& preferences = Engine::Current().GetPreferences();
  preferences.SetInt(PermissionKey, static_cast<int>(permission));
  preferences.Save();
}
