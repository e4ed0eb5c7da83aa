#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/AnyValue.h"

class GDPRData;

/// The events about the player's data.
struct GDPRAnalytics {
  struct Events {
    static constexpr const char* Revoke = "gdpr_revoked";
    static constexpr const char* Request = "gdpr_request";
    static std::vector<std::string> Export() { return {Revoke, Request}; }
  };
};

/// What the law gives players in some regions: to be asked before anything is kept of them, to get a copy of
/// it, and to have it deleted. Whether to ask is known before any service is there. Each request answers with
/// one of its callbacks, later. Main thread.
class GDPRManager {
 public:
  using Action = std::function<void()>;
  using TextAction = std::function<void(const std::string&)>;

  static constexpr const char* PREFS_KEY = "GDPR_DeviceConsented";
  // What becomes of a request. The first is only this device's word.
  static constexpr const char* GDPRPortabilityStatus_Sent = "Sent";
  static constexpr const char* GDPRPortabilityStatus_Initiated = "Initiated";
  static constexpr const char* GDPRPortabilityStatus_Opened = "Opened";
  static constexpr const char* GDPRPortabilityStatus_InProgress = "In Progress";
  static constexpr const char* GDPRPortabilityStatus_Completed = "Completed";
  static constexpr const char* GDPRPortabilityStatus_Closed = "Closed";

  /// The region that was read last, such as "FR".
  static inline std::string LastCountryCode;

  /// Kept on the device, which remembers it at once.
  static bool ConsentGranted();
  static void SetConsentGranted(bool isGranted);
  static bool ShouldShowGDPRScreen() { return DeviceIsInGDPRCountry() && !ConsentGranted(); }
  static bool DeviceIsInGDPRCountry();
  /// By a locale such as "fr_FR.UTF-8".
  static bool IsInGDPRCountry(const std::string& locale);

  /// The code under which the player's open request is answered.
  static std::string GetClaimCode();
  static bool HasClaimCode() { return !GetClaimCode().empty(); }
  /// Where players see what became of their requests: their own, or where to ask for it.
  static std::string GetGDPRUrl(bool includeClaim);
  static std::string GetInfoUrl() { return GetPageUrl("info"); }
  static std::string GetPrivacyPolicyUrl() { return GetPageUrl("policy"); }

  struct Identifier {
    std::string type, value;
  };
  /// By what the services know this player and device.
  static std::vector<Identifier> GetIdentifiers();

  /// A step of the start: tells the back end of the consent, without waiting for it.
  static void Consent(const Action& done);
  static void SendConsent(Action success, TextAction error);
  static void CheckConsent(std::function<void(bool)> success, TextAction error);
  /// Asks for a copy. Answers with the claim code.
  static void Portability(TextAction success, TextAction error);
  /// Answers with the status. A closed request is forgotten.
  static void CheckPortability(TextAction success, TextAction error);
  static bool IsValidPortabilityStatus(const std::string& status);
  /// Asks for everything to be deleted, and takes back the consent. Answers with the claim code.
  static void RightToBeForgotten(TextAction success, TextAction error);
  /// Deletes what this device keeps of the player; until the game ends, nothing is kept any more.
  static void RevokeLocal();

 private:
  static GDPRData& Data();
  static std::string GetPageUrl(const std::string& page);
  static AnyValue GetIdentifiersForGamesparks();
  static void SendAnalytics(const std::string& event, bool isSuccess, const std::string& error);
};
