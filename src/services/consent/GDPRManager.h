#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"

class GDPRData;

/// Analytics events about personal data.
struct GDPRAnalytics {
  struct Events {
    static constexpr const char* Revoke = "gdpr_revoked";
    static constexpr const char* Request = "gdpr_request";
    static std::vector<std::string> Export() { return {Revoke, Request}; }
  };
};

/// Legal rights of players in certain regions: consent before data is stored, a copy of the data, and its
/// deletion. `ShouldShowGDPRScreen` can be called before the services exist. Main thread only.
class GDPRManager {
 public:
  using Action = std::function<void()>;
  using TextAction = std::function<void(const std::string&)>;

  static constexpr const char* PREFS_KEY = "GDPR_DeviceConsented";
  // Status of a request. "Sent" is only set by this device.
  static constexpr const char* GDPRPortabilityStatus_Sent = "Sent";
  static constexpr const char* GDPRPortabilityStatus_Initiated = "Initiated";
  static constexpr const char* GDPRPortabilityStatus_Opened = "Opened";
  static constexpr const char* GDPRPortabilityStatus_InProgress = "In Progress";
  static constexpr const char* GDPRPortabilityStatus_Completed = "Completed";
  static constexpr const char* GDPRPortabilityStatus_Closed = "Closed";

  /// Last detected region, such as "FR".
  static inline std::string LastCountryCode;

  /// The player's consent. Changes are saved immediately.
  static bool ConsentGranted();
  static void SetConsentGranted(bool isGranted);
  static bool ShouldShowGDPRScreen() { return DeviceIsInGDPRCountry() && !ConsentGranted(); }
  static bool DeviceIsInGDPRCountry();
  /// locale: for example "fr_FR.UTF-8".
  static bool IsInGDPRCountry(const std::string& locale);

  /// Code of the player's open request.
  static std::string GetClaimCode();
  static bool HasClaimCode() { return !GetClaimCode().empty(); }
  /// Address of the privacy portal. With includeClaim: address of the page for the player's open request, if
  /// there is one.
  static std::string GetGDPRUrl(bool includeClaim);
  /// File for a downloaded page about the player's request.
  static std::string GetPageFile();
  static std::string GetInfoUrl() { return GetPageUrl("info"); }
  static std::string GetPrivacyPolicyUrl() { return GetPageUrl("policy"); }

  struct Identifier {
    std::string type, value;
  };
  /// Ids by which the services know this player and device.
  static std::vector<Identifier> GetIdentifiers();

  /// Step after each log-in: calls `SendConsent` and, if it succeeds, checks the player's open request.
  /// Doesn't wait for the responses.
  static void Consent(const Action& done);
  static void SendConsent(Action success, TextAction error);
  static void CheckConsent(std::function<void(bool)> success, TextAction error);
  /// Requests a copy of the data. Calls back with the claim code.
  static void Portability(TextAction success, TextAction error);
  /// Calls back with the status. The claim code is deleted when the request is closed.
  static void CheckPortability(TextAction success, TextAction error);
  static bool IsValidPortabilityStatus(const std::string& status);
  /// Requests the deletion of all data and withdraws the consent. Calls back with the claim code.
  static void RightToBeForgotten(TextAction success, TextAction error);
  /// Deletes the player's data on this device, and disables saving it until the game ends.
  static void RevokeLocal();

 private:
  static GDPRData& Data();
  static std::string GetPageUrl(const std::string& page);
  static AnyValue GetIdentifiersForGamesparks();
  static void SendAnalytics(const std::string& event, bool isSuccess, const std::string& error);
};
