/*
 * Keeps the device's id and secret as texts in the preferences, each made on first request, and
 * derives from the stored secret the one used for log-ins.
 */
#include "services/online/KQDeviceAuthenticationRequest.h"

#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/network/HttpClient.h"
#include "framework/values/Guid.h"
#include "service/Secrets.h"

namespace {

/// Returns the stored text. If there is none, stores and returns a new one.
std::string KeepText(const char* key, const std::function<std::string()>& make) {
  Preferences& preferences = Engine::Current().GetPreferences();
  const std::string known = preferences.GetText(key);
  // An empty stored text counts as missing and is replaced.
  if (!known.empty()) return known;
  const std::string made = make();
  preferences.SetText(key, made);
  // Saved before the text is used, since a different secret after a restart would no longer
  // identify this device.
  preferences.Save();
  return made;
}

}  // namespace

std::string KQDeviceAuthenticationRequest::GetDeviceId() {
  return KeepText(LoginDeviceIdKey, DeviceInfo::GetIDFV);
}

std::string KQDeviceAuthenticationRequest::GetDeviceSecret() {
  const std::string secret = KeepText(DeviceSecretKey, MakeGuid);
  const std::string& server = HttpClient::OwnServer.Id();
  // With secret "ab" and server "s1", "ab s1" is hashed. Changing this format changes the secret
  // of existing devices.
  return server.empty() ? secret : Secrets::Hash(secret + " " + server);
}
