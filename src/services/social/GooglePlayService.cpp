/*
 * Signs in to the game services and keeps the user's id in the device's preferences, where it
 * doubles as the mark for AuthenticateAgain: a successful sign-in writes it and SignOut empties
 * it.
 */
#include "services/social/GooglePlayService.h"

#include "engine/platform/Preferences.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("GooglePlayService");
}

void GooglePlayService::Authenticate(ISocialService::Success callback) {
  _services.Authenticate(
      [this, callback = std::move(callback)](const OnlineAnswer<GameServices::User>& answer) {
        // The id is saved before the listeners and the callback run. A failed sign-in leaves the
        // stored id untouched, so AuthenticateAgain tries again next time.
        if (answer) {
          _device.SetText(PlayerPrefsIdKey, answer.Value.Id);
          _device.Save();
          AuthenticatedListeners();
        } else {
          logger.Warn("no sign-in to the game services: {}", answer.Error);
        }
        SafeInvoke(callback, static_cast<bool>(answer));
      });
}

void GooglePlayService::AuthenticateAgain() {
  if (!_device.GetText(PlayerPrefsIdKey).empty()) Authenticate(nullptr);
}

void GooglePlayService::SignOut() {
  _services.SignOut();
  _device.SetText(PlayerPrefsIdKey, "");
  _device.Save();
}

std::optional<SocialUser> GooglePlayService::GetGooglePlayUser() const {
  if (!IsLoggedIn()) return std::nullopt;
  return SocialUser{_services.LocalUser().Id, _services.LocalUser().Name};
}
