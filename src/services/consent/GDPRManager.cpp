/*
 * Finds out whether the device's region needs consent, reports given consent to the service,
 * requests a copy or the deletion of the player's data, and wipes the device. The consent is kept
 * in the device's preferences, the code of an open request in the player's data. Requests for a
 * copy or a deletion store the claim code from the response; CheckPortability later asks for the
 * status with that code and clears it once the request is closed. RightToBeForgotten deletes no
 * local files, which is left to a separate call of RevokeLocal.
 */
#include "services/consent/GDPRManager.h"

#include <algorithm>
#include <filesystem>

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/platform/Preferences.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "framework/network/AddressText.h"
#include "framework/storage/Utf16.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/attribution/AttributionClient.h"
#include "sdk/backend/BackEnd.h"
#include "service/EmbeddedService.h"
#include "services/adapters/KochavaService.h"
#include "services/adapters/RecordsFolder.h"
#include "services/online/GSTypedRequestExt.h"
#include "services/online/KQDeviceAuthenticationRequest.h"
#include "services/online/LogEventRequests.h"

using Events = GDPRAnalytics::Events;

namespace {

const Logger logger("GDPRManager");

// IsInGDPRCountry compares these with an upper-case code, so new entries must be upper case too.
// The list also has regions outside the EU, such as GB and GL.
constexpr std::string_view EU_COUNTRY_CODES[] = {
    "AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR", "DE", "GR", "HU", "IE", "IT", "LV",
    "LT", "LU", "MT", "NL", "PL", "PT", "RO", "SK", "SI", "ES", "SE", "GB", "IC", "GF", "PF", "GP",
    "MF", "MQ", "RE", "YT", "NC", "WF", "PM", "BL", "FO", "GL", "AX", "BQ", "AW", "SX", "CW", "IM",
    "JE", "GG", "AI", "BM", "IO", "VG", "KY", "FK", "GI", "MS", "PN", "SH", "GS", "TC", "AC", "TA"};

/// Deployment setting: address of the portal for each environment. Empty: the online service has the pages
/// about requests, and the other pages come from the data folder.
constexpr const char* Portals[] = {"", "", "", "", ""};

// The value of the environment is the index, so Portals needs one entry per environment, in the
// order of the enum.
std::string Portal() {
  return Portals[static_cast<int>(DeviceInfo::GetServerEnvironment())];
}

// The path is made absolute because DataFolder may be relative to the working directory.
// Normalizing works on the text alone, so the file doesn't have to exist.
std::string AddressOf(const std::filesystem::path& file) {
  return FileAddress(std::filesystem::absolute(file).lexically_normal().string());
}

// The cast to unsigned char is needed because std::toupper is undefined for negative values, which
// a plain char can have.
std::string Upper(std::string text) {
  for (char& letter : text) letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return text;
}

// Turns a callback for texts into one for responses, so that the requests below can share their
// error handling.
GSTypedRequestExt::Callback PassError(GDPRManager::TextAction error) {
  return [error = std::move(error)](const BackEndResponse& response) {
    SafeInvoke(error, response.ErrorText());
  };
}

/// Replaces the save file by one with only those rewards of other people that the service doesn't know yet.
/// Returns false if there are none, or if that fails.
bool KeepReplacedPlayers(const std::string& folder) {
  // Works on a copy of the list and on a store of its own, since RevokeLocal has already stopped
  // the shared one. Starting from an empty object instead of the old file leaves out the rest of
  // the player's data.
  const auto kept = std::make_shared<ReplacedPlayersData>(Services::Need<AccountManager>().ReplacedPlayers);
  if (kept->Players.empty()) return false;
  KQDataStore file(folder);
  file.FromBytes(Utf16FromText("{}"));
  file.MarkAllowedToSave();
  file.SetPending(AccountManager::ReplacedPlayersKey, kept, true);
  return file.WritePendingData();
}

}  // namespace

// Belongs to the device and not to a player: it can be read before a log-in, and accounts that
// take turns on this device share it.
bool GDPRManager::ConsentGranted() {
  return Engine::Current().GetPreferences().GetInt(PREFS_KEY) != 0;
}

void GDPRManager::SetConsentGranted(bool isGranted) {
  Preferences& device = Engine::Current().GetPreferences();
  device.SetInt(PREFS_KEY, isGranted ? 1 : 0);
  device.Save();
}

bool GDPRManager::DeviceIsInGDPRCountry() {
  return IsInGDPRCountry(Engine::Current().GetDevice().Locale());
}

// Cuts off the encoding or variant first: "fr_FR.UTF-8" becomes "fr_FR", whose second part gives
// "FR". A locale without a region, such as "C", returns false and leaves LastCountryCode as it
// was. A region that isn't in the list is still stored there.
bool GDPRManager::IsInGDPRCountry(const std::string& locale) {
  const std::vector<std::string> parts = Split(locale.substr(0, locale.find_first_of(".@")), '_');
  if (parts.size() < 2 || parts[1].empty()) return false;
  LastCountryCode = Upper(parts[1]);
  return std::ranges::find(EU_COUNTRY_CODES, LastCountryCode) != std::end(EU_COUNTRY_CODES);
}

// Looked up again on each call, so a callback works with the player data of that moment. Needs the
// PlayerManager, unlike the functions for consent and region.
GDPRData& GDPRManager::Data() {
  return Services::Need<PlayerManager>().PlayerData().GDPR;
}

std::string GDPRManager::GetClaimCode() {
  return Data().ActiveClaimCode;
}

// For the claim code "ab12", the address ends with "/check/AB12". Without an open request,
// includeClaim has no effect. If no portal is set, the base is the "/privacy" path of the back
// end's file address.
std::string GDPRManager::GetGDPRUrl(bool includeClaim) {
  std::string base = Portal();
  if (base.empty()) base = Services::Need<BackEnd>().Store().FilesAddress() + "/privacy";
  return includeClaim && HasClaimCode() ? base + "/check/" + Upper(GetClaimCode()) : base;
}

std::string GDPRManager::GetPageFile() {
  return Engine::Current().Options().OnlineFolder + "/privacy-page.html";
}

// The page "info" is "/info" on a portal, but the local file "pages/info.html" without one; only
// the local name gets the extension.
std::string GDPRManager::GetPageUrl(const std::string& page) {
  if (const std::string portal = Portal(); !portal.empty()) return portal + "/" + page;
  return AddressOf(std::filesystem::path(Engine::Current().Options().DataFolder) / "pages" /
                   (page + ".html"));
}

std::vector<GDPRManager::Identifier> GDPRManager::GetIdentifiers() {
  const PlayerData& player = Services::Need<PlayerManager>().PlayerData();
  std::vector<Identifier> identifiers = {
      {"GameSparksId", player.gameSparksId.value_or("")},
      {"QuillbayId", player.QuillbayId.value_or("")},
      {"IDFV", DeviceInfo::GetIDFV()},
      {"GAID", DeviceInfo::GetAndroidAAID()},
      {"KochavaId", Services::Need<KochavaService>().Client().DeviceId()},
      {"FBID", player.FacebookExtended.GetField(FacebookExtendedData::Id)}};
  // Ids that this player or device doesn't have are left out, so the service gets no entries with
  // an empty value.
  std::erase_if(identifiers, [](const Identifier& one) { return one.value.empty(); });
  return identifiers;
}

AnyValue GDPRManager::GetIdentifiersForGamesparks() {
  AnyValue::List list;
  for (const Identifier& one : GetIdentifiers()) {
    list.push_back(AnyValue::Map{{"type", one.type}, {"value", one.value}});
  }
  // The list travels as JSON text inside a map with the single key "object", not as a nested list.
  return AnyValue::Map{{"object", WriteJson(AnyValue(std::move(list)), {.IsIndented = true})}};
}

// Calls done right after starting the request, so a slow or failed response can't hold up the
// log-in. CheckPortability gets no callbacks here, because it is called for its side effect: it
// clears the claim code of a closed request.
void GDPRManager::Consent(const Action& done) {
  SendConsent(
      [] {
        if (HasClaimCode()) CheckPortability(nullptr, nullptr);
      },
      nullptr);
  SafeInvoke(done);
}

// Outside the listed regions, or without the player's consent, nothing is sent and error is
// called. Otherwise this takes up to two requests: the first asks whether the service already
// knows the consent, and only if it doesn't, the second one reports it.
void GDPRManager::SendConsent(Action success, TextAction error) {
  if (!DeviceIsInGDPRCountry() || !ConsentGranted()) return SafeInvoke(error, "gdpr is not valid");
  CheckConsent(
      [success, error](bool isGranted) {
        if (isGranted) return SafeInvoke(success);
        GSTypedRequestExt::SafeSend(
            LogEventRequest_GdprConsent().Set_identifiers(GetIdentifiersForGamesparks()),
            [success, error](const BackEndResponse& response) {
              const AnyValue* isDone = response.Find("success");
              // Only a true value counts as success. A response that arrives without it still ends
              // in the error callback.
              if (isDone && isDone->As<bool>() && *isDone->As<bool>()) return SafeInvoke(success);
              SafeInvoke(error, "unknown error, failed to consent");
            },
            PassError(error));
      },
      error);
}

void GDPRManager::CheckConsent(std::function<void(bool)> success, TextAction error) {
  GSTypedRequestExt::SafeSend(
      LogEventRequest_GdprCheckConsent().Set_identifiers(GetIdentifiersForGamesparks()),
      [success](const BackEndResponse& response) {
        // A missing value counts as "not granted" rather than as an error, so SendConsent then
        // reports the consent again.
        const AnyValue* isGranted = response.Find("granted");
        SafeInvoke(success, isGranted && isGranted->As<bool>() && *isGranted->As<bool>());
      },
      PassError(error));
}

void GDPRManager::Portability(TextAction success, TextAction error) {
  // Both ways to fail, an error response and a response without a claim code, go through this
  // function, so each is counted in the analytics before the caller hears of it.
  const auto fail = [error](const std::string& problem) {
    SendAnalytics(Events::Request, false, problem);
    SafeInvoke(error, problem);
  };
  GSTypedRequestExt::SafeSend(
      LogEventRequest_GdprPortability().Set_identifiers(GetIdentifiersForGamesparks()),
      [success, fail](const BackEndResponse& response) {
        const std::string code = response.Text("claimCode");
        if (code.empty()) return fail("invalid claim code");
        // Replaces the code of an earlier request, since only one is remembered. It is stored
        // before the callback, which can therefore already use HasClaimCode and GetGDPRUrl.
        Data().ActiveClaimCode = code;
        SendAnalytics(Events::Request, true, "");
        SafeInvoke(success, code);
      },
      PassError(fail));
}

// GDPRPortabilityStatus_Sent is left out on purpose: it doesn't come from the service, so
// CheckPortability reports it as an error, like an empty or unknown text.
bool GDPRManager::IsValidPortabilityStatus(const std::string& status) {
  return status == GDPRPortabilityStatus_Initiated || status == GDPRPortabilityStatus_Opened ||
         status == GDPRPortabilityStatus_InProgress || status == GDPRPortabilityStatus_Completed ||
         status == GDPRPortabilityStatus_Closed;
}

void GDPRManager::CheckPortability(TextAction success, TextAction error) {
  if (!HasClaimCode()) return SafeInvoke(error, "no claim code");
  GSTypedRequestExt::SafeSend(
      LogEventRequest_GdprCheckPortability().Set_claimCode(GetClaimCode()),
      [success, error](const BackEndResponse& response) {
        const std::string status = response.Text("requestStatus");
        if (!IsValidPortabilityStatus(status)) return SafeInvoke(error, "invalid status code");
        // Cleared before the callback, which thus gets "Closed" while HasClaimCode is already
        // false. With other valid statuses the code stays for the next check.
        if (status == GDPRPortabilityStatus_Closed) Data().ActiveClaimCode.clear();
        SafeInvoke(success, status);
      },
      PassError(error));
}

void GDPRManager::RightToBeForgotten(TextAction success, TextAction error) {
  const auto fail = [error](const std::string& problem) {
    SendAnalytics(Events::Revoke, false, problem);
    SafeInvoke(error, problem);
  };
  LogEventRequest_GdprRtbf request;
  request.Set_identifiers(GetIdentifiersForGamesparks());
  // The service deletes the account of the session, and makes sure that the request comes from a device that
  // can log in to it.
  const GameSparksCredentials credentials = Services::Need<AccountManager>().GetCredentials();
  request.Data.Set("password", credentials.Password.value_or(""));
  GSTypedRequestExt::SafeSend(
      request,
      [success, fail](const BackEndResponse& response) {
        const std::string code = response.Text("claimCode");
        if (code.empty()) return fail("invalid claim code");
        // Withdrawn only once the service has accepted the request, so a failure leaves the
        // consent as it was. From here on SendConsent refuses to report consent until the player
        // grants it again.
        SetConsentGranted(false);
        Data().ActiveClaimCode = code;
        SendAnalytics(Events::Revoke, true, "");
        SafeInvoke(success, code);
      },
      PassError(fail));
}

void GDPRManager::SendAnalytics(const std::string& event, bool isSuccess, const std::string& error) {
  AnalyticsEventService::Send(
      event, {{KQAnalyticsParameterOptions::Success, isSuccess}, {BaseAnalytics::Parameters::Data, error}});
}

// The order matters: first stop whatever could write, then delete the files, then the preferences.
// The player's data in memory stays usable throughout and supplies the ids for the later steps.
void GDPRManager::RevokeLocal() {
  // Disables saving before the files are deleted, because a later write would restore them.
  if (auto* context = ApplicationContext::Instance()) context->IsConsentRevoked = true;
  Recorder::IsSilenced = true;
  Services::Need<KQDataStore>().StopSaving();
  // Runs the listeners for pausing and quitting now, so that what they still write is there before
  // the deletion below and doesn't reappear after it.
  ApplicationLifecycle::ApplicationPauseListeners(true);
  ApplicationLifecycle::ApplicationQuitListeners();

  const std::string& folder = Engine::Current().Options().PersistentFolder;
  const std::string file = KQDataStore::GetFilePath(folder), backup = KQDataStore::GetTempPath(folder);
  std::error_code error;
  // Damaged files were renamed.
  for (const std::filesystem::path& kept : std::initializer_list<std::filesystem::path>{
           file, backup, file + ".unreadable", backup + ".unreadable", RecordsFolder(), GetPageFile(),
           std::filesystem::path(folder) / "device-id"}) {
    // Replaced in one step, since other people's rewards would be lost if the game was killed in between.
    if (kept == file && KeepReplacedPlayers(folder)) continue;
    // Handles files and folders alike, and a path that doesn't exist is no error. A failure is
    // logged and the loop goes on, so one locked file doesn't keep the others on the device.
    std::filesystem::remove_all(kept, error);
    if (error) logger.Error("{0} can't be deleted: {1}", kept.string(), error.message());
  }
  // A full disk has space for the new file only now.
  if (!std::filesystem::exists(file, error)) KeepReplacedPlayers(folder);
  const PlayerData& player = *Services::Need<AccountManager>().PlayerData;
  // An exception must not end the function here, or the preferences below would survive.
  try {
    EmbeddedService::DeletePersonalFiles(Engine::Current().Options().OnlineFolder,
                                         player.QuillbayId.value_or(""), player.DisplayName.value_or(""));
  } catch (const std::exception& failure) {
    logger.Error("The data of the game's own service can't be deleted: {0}", failure.what());
  }
  Preferences& device = Engine::Current().GetPreferences();
  // If a person's account was deleted, the device's own player returns with the next start.
  const bool wasPerson = !player.facebookId.value_or("").empty();
  // The secret has to be read before DeleteAll, which also removes the stored consent. It is put
  // back only if the player had a Facebook id; otherwise it belongs to the deleted account and
  // goes with the rest.
  const std::string secret = wasPerson ? device.GetText(KQDeviceAuthenticationRequest::DeviceSecretKey) : "";
  device.DeleteAll();
  if (wasPerson) device.SetText(KQDeviceAuthenticationRequest::DeviceSecretKey, secret);
  device.Save();
}
