#include "services/online/KQDeviceAuthenticationRequest.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"

std::string KQDeviceAuthenticationRequest::GetDeviceId() {
  Preferences& preferences = Engine::Current().GetPreferences();
  const std::string known = preferences.GetText(LoginDeviceIdKey);
  if (!known.empty()) return known;
  const std::string id = DeviceInfo::GetIDFV();
  preferences.SetText(LoginDeviceIdKey, id);
  preferences.Save();
  return id;
}
