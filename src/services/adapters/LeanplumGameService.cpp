/*
 * Connects the live-ops client to the player's data, the analytics events and the content
 * variables. `AsyncInitialize` configures and starts the client once; until then, events,
 * attributes and purchases are dropped. Afterwards, changes of the player lead to `Reinitialize`,
 * which passes on a new user id. Three flags, for the start, the loading and a delayed update,
 * together decide whether the variables are ready to be used.
 */
#include "services/adapters/LeanplumGameService.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "framework/analytics/AttributesService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/core/Text.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "sdk/liveops/LiveOpsClient.h"
#include "services/adapters/ServiceKeys.h"

namespace {

const Logger logger("LeanplumGameService");
using Debugging = KQConstants::Debugging;

/// Selects attributes whose values are left out of the log.
bool IsPersonal(const std::string& attribute) {
  return attribute.starts_with("Facebook") || attribute.ends_with("ID") || attribute == "IDFV";
}

}  // namespace

LeanplumGameService::LeanplumGameService(std::shared_ptr<LiveOpsClient> client) : _client(std::move(client)) {
  // The provider is registered as a plain pointer, so the destructor must remove it before the
  // object is gone.
  LiveOpsVariableService::AddProvider(this);
}

LeanplumGameService::~LeanplumGameService() {
  LiveOpsVariableService::RemoveProvider(this);
}

void LeanplumGameService::AsyncInitialize(std::function<void()> callback) {
  // The callback is still called, so whoever waits for it can go on. `_hasStarted` stays false,
  // which turns the sending functions and `ReloadUser` into no-ops.
  if (Debugging::IsUsingPersistantOption(Debugging::DisableLeanplum)) return SafeInvoke(callback);
  if (_hasStarted) {
    ReloadUser();
    return SafeInvoke(callback);
  }
  _hasStarted = true;
  _isLoadingLeanplum = true;
  const std::string id = GetId();
  _subscriptions.push_back(Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
      [this] { Reinitialize(); }));
  SetupLeanplumForTheFirstTime(id);
  // Sent only after the client has been started and `_hasStarted` is true, so listeners can send
  // their events at once.
  Started();
  SafeInvoke(callback);
}

// Everything is configured before `Start`: the names of the variables, version, credentials and
// device.
void LeanplumGameService::SetupLeanplumForTheFirstTime(const std::string& userId) {
  for (const auto& [name, profile] : Services::Need<LiveOpsVariableService>().Defaults().Profiles()) {
    _client->DefineVariable(name);
  }
  _client->SetAppVersion(DeviceInfo::GetVersion());
  const auto environment = static_cast<ServerEnvironment>(DeviceInfo::GetLeanplumEnvironment());
  const auto keys = ServiceKeys::LiveOpsFor(environment);
  const bool isDevelopment = Debugging::IsUsingPersistantOption(Debugging::LeanplumDevOption);
  _client->SetCredentials(
      {keys.AppId, isDevelopment ? keys.DevelopmentKey : keys.ProductionKey, isDevelopment});
  if (const std::string device = DeviceInfo::GetAndroidId(); !device.empty()) _client->SetDeviceId(device);
  // Listens before the start so that no change is missed. This signal is what ends the loading
  // state, also after a `ForceLeanplumUpdate`.
  _subscriptions.push_back(
      _client->VariablesChangedAndNoDownloadsPending.Listen([this] { _isLoadingLeanplum = false; }));
  // Remembered so that `Reinitialize` can tell a new player from other changes of the player.
  _lastUserId = userId;
  _client->Start(userId, AttributesService::Update(false));
}

bool LeanplumGameService::IsReady() const {
  return _hasStarted && !_isLoadingLeanplum && !_shouldWaitToProcessUpdate;
}

OrderedMap<std::string, std::string> LeanplumGameService::GetVariableKeys() {
  const OrderedMap<std::string, std::string>& variables = _client->Variables();
  std::string list;
  for (const auto& [name, value] : variables) {
    if (!value.empty()) list += "{" + name + " : " + value + "}, ";
  }
  logger.Debug("[Event Manager] Variables requested from Leanplum Service: {0}", list);
  return variables;
}

// Before the start, the callback is called at once and nothing is requested. With
// `isProcessingDelayed`, two things must happen before `IsReady` is true again: the client's
// signal that the variables have changed, and the completion of this request.
void LeanplumGameService::ForceLeanplumUpdate(bool isProcessingDelayed, std::function<void()> callback) {
  _isLoadingLeanplum = true;
  if (!_hasStarted) return SafeInvoke(callback);
  if (isProcessingDelayed) _shouldWaitToProcessUpdate = true;
  _client->ForceContentUpdate([this, isProcessingDelayed, callback = std::move(callback)] {
    logger.Debug("LEANPLUM FORCE UPDATE DONE");
    // Cleared before the callback, so that the callback isn't held back by this flag if it asks
    // `IsReady`.
    if (isProcessingDelayed) _shouldWaitToProcessUpdate = false;
    SafeInvoke(callback);
  });
}

std::string LeanplumGameService::GetId() const {
  const std::string id = Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or(NoUserId);
  // Automated player 2 with the id "abc" gives "AI-2_abc"; without an id it is "AI-2___NONE__".
  return AutomatedPlayer ? fmt::format("AI-{}_{}", *AutomatedPlayer, id) : id;
}

// A given id is used as it is, without the prefix for automated players. If it differs from
// `GetId`, the next change of the player replaces it, because `Reinitialize` compares the two.
void LeanplumGameService::ReloadUser(std::optional<std::string> id) {
  if (!_hasStarted) return;
  _lastUserId = id ? *id : GetId();
  _client->SetUserId(_lastUserId);
  AttributesService::Update(true);
}

// The listener is called for any change of the player, so the user is reloaded only if the id is
// different.
void LeanplumGameService::Reinitialize() {
  if (_lastUserId != GetId()) ReloadUser();
}

void LeanplumGameService::SendEvent(const std::string& key, const AnyValue::Map& parameters, double value) {
  if (!_hasStarted) return;
  // The list is built only if it will be logged, since this function may be called often with many
  // parameters.
  if (DeviceInfo::IsDeveloperBuild && logger.IsOn(LogLevel::Debug)) {
    std::string list;
    for (const auto& [name, parameter] : parameters) list += name + ", " + TextOf(parameter) + " | ";
    logger.Debug(" Event || {0} ({1}): {2}", key, value, list);
  }
  _client->Track(key, value, parameters);
}

void LeanplumGameService::SendAttributes(const AnyValue::Map& attributes) {
  if (!_hasStarted) return;
  if (DeviceInfo::IsDeveloperBuild && logger.IsOn(LogLevel::Debug)) {
    std::string list;
    for (const auto& [name, value] : attributes) {
      // Only the log gets the dots; the client receives the attributes with their values.
      list += name + ", " + (IsPersonal(name) ? "..." : TextOf(value)) + " | ";
    }
    logger.Debug(" Attributes || {0}", list);
  }
  _client->SetUserAttributes(attributes);
}

void LeanplumGameService::SendGooglePurchase(const std::string& productId, const std::optional<Price>& price,
                                             const std::string& data, const std::string& signature) {
  if (!_hasStarted) return;
  if (!price) logger.Error("Leanplum: Missing SKU data for track.");
  // A purchase without a price is still tracked, with 0 micros and an empty currency.
  const Price known = price.value_or(Price());
  _client->TrackPurchase({productId, known.Micros, known.Currency, data, signature});
}
