/*
 * Merges the content versions chosen by the providers, looks up their profiles in the database and
 * sends the resulting content to the listeners. Each update passes through `UpdateVariables`,
 * which waits until the providers are ready, and then `OnVarChanged`, which lets `Apply` edit a
 * copy of the cache and stores that copy only on success. The trigger point decides which
 * listeners hear of it; changes sent at an immediate one are remembered for
 * `ApplyPostponedChanges`.
 */
#include "framework/content/LiveOpsVariableService.h"

#include <algorithm>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/content/LiveOpsAnalytics.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"

namespace {

const Logger logger("LiveOpsVariableService");

template <class T>
void AddOnce(std::vector<T*>& list, T* entry) {
  if (entry && std::ranges::find(list, entry) == list.end()) list.push_back(entry);
}

}  // namespace

LiveOpsVariableService::LiveOpsVariableService(IDataStore& dataStore,
                                               std::shared_ptr<LiveOpsVariableDefaultsManager> defaults)
    : _dataStore(dataStore), _defaults(std::move(defaults)) {}

LiveOpsVariableService::~LiveOpsVariableService() = default;

void LiveOpsVariableService::AsyncInitialize(std::function<void()> callback) {
  _defaults->Load(&_dataStore, std::move(callback), true);
}

LiveOpsVariableDefaultsManager* LiveOpsVariableService::AddListener(ILiveOpsVariableListener* listener) {
  auto* service = Services::Get<LiveOpsVariableService>();
  if (!service) return nullptr;
  AddOnce(service->_listeners, listener);
  return service->_defaults.get();
}

void LiveOpsVariableService::RemoveListener(ILiveOpsVariableListener* listener) {
  if (auto* service = Services::Get<LiveOpsVariableService>()) std::erase(service->_listeners, listener);
}

void LiveOpsVariableService::AddProvider(ILiveOpsVariableProvider* provider) {
  if (auto* service = Services::Get<LiveOpsVariableService>()) AddOnce(service->_providers, provider);
}

void LiveOpsVariableService::RemoveProvider(ILiveOpsVariableProvider* provider) {
  if (auto* service = Services::Get<LiveOpsVariableService>()) std::erase(service->_providers, provider);
}

void LiveOpsVariableService::ApplyDownloadedContent(bool didChange) {
  if (didChange) _haveDownloadsChangedSinceLastUpdate = true;
  UpdateVariables(TriggerPointAlways);
}

void LiveOpsVariableService::ApplyPostponedChanges() {
  if (_hasPostponedChanges) UpdateVariables(TriggerPointTransition);
}

void LiveOpsVariableService::UpdateVariables(int triggerPoint) {
  if (!std::ranges::all_of(_providers, &ILiveOpsVariableProvider::IsReady)) {
    // Repeated as an immediate update, because a level may be running by then.
    if (!_retry) _retry = TaskQueue::AddEveryFrameTask([this] { UpdateVariables(TriggerPointImmediate); });
    return;
  }
  _retry.Reset();
  OnVarChanged(triggerPoint, _haveDownloadsChangedSinceLastUpdate);
  _haveDownloadsChangedSinceLastUpdate = false;
}

OrderedMap<std::string, std::string> LiveOpsVariableService::GetVariables() const {
  std::vector<ILiveOpsVariableProvider*> providers = _providers;
  // Sorted by ascending priority, so that later values overwrite earlier ones: if priorities 1 and
  // 5 both set a key, the value of 5 remains. Between equal priorities, the provider added last
  // wins.
  std::ranges::stable_sort(providers, {}, &ILiveOpsVariableProvider::GetPriority);
  OrderedMap<std::string, std::string> variables;
  for (ILiveOpsVariableProvider* provider : providers) {
    for (const auto& [key, value] : provider->GetVariableKeys()) variables.Set(key, value);
  }
  return variables;
}

void LiveOpsVariableService::OnVarChanged(int triggerPoint, bool shouldReload) {
  logger.Debug("Variable Manager, On Variables Changed: Reload? {0}, Trigger {1}", shouldReload,
               triggerPoint);
  // Loads synchronously, because the code below reads the new defaults at once.
  if (shouldReload) _defaults->Load(&_dataStore, nullptr, false);
  if (!VariableDatabase) return;

  const OrderedMap<std::string, std::string> variables = GetVariables();
  // A reload starts from an empty map, so that every variable is looked up again in the new
  // content. Otherwise, the copy keeps the profiles of variables that haven't changed.
  LiveOpsVariableMap cache = shouldReload ? LiveOpsVariableMap() : _defaults->Cache();
  if (Apply(variables, shouldReload, cache).value_or(false)) {
    _lastSeenVariables = variables;
    _defaults->ReplaceCache(std::move(cache));
    _hasPostponedChanges = true;
  }
  // Trigger points 0 and 5 clear the flag, while 10 leaves it set. A change applied at 10 is thus
  // sent again at 5 by `ApplyPostponedChanges`, even if no variable has changed since.
  if (triggerPoint <= TriggerPointTransition) _hasPostponedChanges = false;

  LiveOpsVariableMap data = _defaults->Profiles();
  for (const auto& [key, profile] : _defaults->Cache()) {
    // Only keys listed among the defaults reach the listeners, with the cached profile taking
    // precedence.
    if (auto* entry = data.Find(key)) *entry = profile;
  }
  // Iterates over a copy, since listeners may remove others.
  for (ILiveOpsVariableListener* listener : std::vector(_listeners)) {
    // An earlier listener may have removed this one, whose pointer may then no longer be valid.
    // Listeners added during the loop wait for the next update.
    if (std::ranges::find(_listeners, listener) == _listeners.end()) continue;
    if (listener->IsValidTriggerPoint(triggerPoint)) listener->OnVariablesChanged(data);
  }
}

std::optional<bool> LiveOpsVariableService::Apply(const OrderedMap<std::string, std::string>& variables,
                                                  bool shouldReload, LiveOpsVariableMap& cache) {
  bool hasChanged = shouldReload;
  for (const auto& [key, value] : variables) {
    const std::string* lastSeen = _lastSeenVariables ? _lastSeenVariables->Find(key) : nullptr;
    // Before the first applied change there are no last seen values, so each variable is looked
    // up.
    if (!shouldReload && lastSeen && *lastSeen == value) continue;

    std::shared_ptr<LiveOpsVariableProfile> profile;
    if (!value.empty()) {
      const LiveOpsEventIdentifier event(value);
      // The value names the event and its variant; the variable's key completes the identifier of
      // the content.
      const LiveOpsEventIdentifier content(event.EventId, key, event.VariantId);
      const auto found = VariableDatabase->GetVariableProfileForKey(content);
      if (found) {
        profile = *found;
      } else {
        RecordError("Failed to Find Variable", content.Key);
        // The caller then drops its edited copy and doesn't update `_lastSeenVariables`, so the
        // next update tries the lookup again. Without this setting, the profile stays null and the
        // key falls back to its default.
        if (WillRevertToCacheUponAnyError) return std::nullopt;
      }
    }
    if (profile) {
      cache.Set(key, profile);
    } else {
      cache.Remove(key);
    }
    hasChanged = true;
  }
  return hasChanged;
}

void LiveOpsVariableService::RecordError(const std::string& code, const std::string& data) {
  logger.Warn("[Event Manager] {0}: {1}", code, data);
  AnalyticsEventService::Send(
      LiveOpsAnalytics::Events::MessagesFailure,
      {{BaseAnalytics::Parameters::ErrorCode, code}, {BaseAnalytics::Parameters::Data, data}});
}
