#pragma once

#include "sdk/backend/BackEndRequest.h"

// Events handled by the back end's scripts. Player documents, patches and identifiers are wrapped: {"object":
// JSON text}.

/// Stores the player's document. Replaces an existing one only with `force`.
class LogEventRequest_UpdatePlayerEvent : public LogEventRequest {
 public:
  LogEventRequest_UpdatePlayerEvent() : LogEventRequest("UpdatePlayerEvent") {}
  auto& Set_playerData(AnyValue value) { return Data.Set("playerData", std::move(value)), *this; }
  /// value: "True" or "False".
  auto& Set_force(std::string value) { return Data.Set("force", std::move(value)), *this; }
};

/// Applies a patch to the player's document.
class LogEventRequest_PatchPlayerEvent : public LogEventRequest {
 public:
  LogEventRequest_PatchPlayerEvent() : LogEventRequest("PatchPlayerEvent") {}
  auto& Set_patch(AnyValue value) { return Data.Set("patch", std::move(value)), *this; }
  auto& Set_revision(int64_t value) { return Data.Set("revision", value), *this; }
  auto& Set_force(std::string value) { return Data.Set("force", std::move(value)), *this; }
};

/// Reports an error of the game.
class LogEventRequest_ClientLogEvent : public LogEventRequest {
 public:
  LogEventRequest_ClientLogEvent() : LogEventRequest("ClientLogEvent") {}
  auto& Set_payload(AnyValue value) { return Data.Set("payload", std::move(value)), *this; }
};

/// Adds an entry to a collection of the service.
class LogEventRequest_AddToCollectionEvent : public LogEventRequest {
 public:
  LogEventRequest_AddToCollectionEvent() : LogEventRequest("AddToCollectionEvent") {}
  auto& Set_Data(std::string value) { return Data.Set("Data", std::move(value)), *this; }
  auto& Set_Collection(std::string value) { return Data.Set("Collection", std::move(value)), *this; }
  auto& Set_OptionalKey(AnyValue value) { return Data.Set("OptionalKey", std::move(value)), *this; }
};

/// Tells a friend's running games to fetch new inbox messages.
class LogEventRequest_InboxUpdatedEvent : public LogEventRequest {
 public:
  LogEventRequest_InboxUpdatedEvent() : LogEventRequest("InboxUpdatedEvent") {}
  auto& Set_inboxPlayerId(std::string value) { return Data.Set("inboxPlayerId", std::move(value)), *this; }
};

/// Not used: `DownloadsClient` requests the list of downloads.
class LogEventRequest_GetDlcMetaData : public LogEventRequest {
 public:
  LogEventRequest_GetDlcMetaData() : LogEventRequest("GetDlcMetaData") {}
  auto& Set_version(int64_t value) { return Data.Set("version", value), *this; }
};

/// Privacy events, which contain the ids of the player and the device: "GdprConsent", "GdprCheckConsent",
/// "GdprPortability", "GdprRtbf".
class LogEventRequest_Gdpr : public LogEventRequest {
 public:
  using LogEventRequest::LogEventRequest;
  auto& Set_identifiers(AnyValue value) { return Data.Set("identifiers", std::move(value)), *this; }
};
struct LogEventRequest_GdprConsent : LogEventRequest_Gdpr {
  LogEventRequest_GdprConsent() : LogEventRequest_Gdpr("GdprConsent") {}
};
struct LogEventRequest_GdprCheckConsent : LogEventRequest_Gdpr {
  LogEventRequest_GdprCheckConsent() : LogEventRequest_Gdpr("GdprCheckConsent") {}
};
struct LogEventRequest_GdprPortability : LogEventRequest_Gdpr {
  LogEventRequest_GdprPortability() : LogEventRequest_Gdpr("GdprPortability") {}
};
struct LogEventRequest_GdprRtbf : LogEventRequest_Gdpr {
  LogEventRequest_GdprRtbf() : LogEventRequest_Gdpr("GdprRtbf") {}
};

/// Requests the status of the data export with this claim code.
class LogEventRequest_GdprCheckPortability : public LogEventRequest {
 public:
  LogEventRequest_GdprCheckPortability() : LogEventRequest("GdprCheckPortability") {}
  auto& Set_claimCode(std::string value) { return Data.Set("claimCode", std::move(value)), *this; }
};
