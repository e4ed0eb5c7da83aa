#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/content/LiveOpsEventIdentifier.h"
#include "framework/content/LiveOpsVariableDefaultsManager.h"
#include "framework/core/Signal.h"
#include "framework/threading/AsyncSeries.h"

/// Selects content versions by key. A version is the identifier of a live-ops event, or empty for the default
/// content.
class ILiveOpsVariableProvider {
 public:
  virtual ~ILiveOpsVariableProvider() = default;
  /// Updates wait until all providers are ready.
  virtual bool IsReady() const = 0;
  /// For each key, the provider with the highest priority wins.
  virtual int GetPriority() const = 0;
  virtual OrderedMap<std::string, std::string> GetVariableKeys() = 0;
};

/// Receives all content whenever it may have changed.
class ILiveOpsVariableListener {
 public:
  virtual ~ILiveOpsVariableListener() = default;
  virtual bool IsValidTriggerPoint(int triggerPoint) const = 0;
  /// Null profiles mean that there is no data; see `LiveOpsVariableProfile::LoadProfileData`.
  virtual void OnVariablesChanged(const LiveOpsVariableMap& data) = 0;
};

/// Provides the content of live-ops events.
class ILiveOpsVariableDatabase {
 public:
  virtual ~ILiveOpsVariableDatabase() = default;
  /// Returns nothing if the event is unknown or has no content for the key, and null if the default should be
  /// used.
  virtual std::optional<std::shared_ptr<LiveOpsVariableProfile>> GetVariableProfileForKey(
      const LiveOpsEventIdentifier& id) = 0;
};

/// Provides tunable content by key. Sources in order of priority: a live-ops event selected by a provider,
/// the cache of the last change, the game's default files. Owned by the application context. Main thread
/// only.
class LiveOpsVariableService : public IAsyncInitializable {
 public:
  static constexpr int TriggerPointAlways = 0;
  static constexpr int TriggerPointTransition = 5;
  static constexpr int TriggerPointImmediate = 10;

  /// dataStore must outlive the service.
  LiveOpsVariableService(IDataStore& dataStore, std::shared_ptr<LiveOpsVariableDefaultsManager> defaults);
  ~LiveOpsVariableService() override;

  /// Set by the live-ops manager. Listeners aren't notified without it.
  ILiveOpsVariableDatabase* VariableDatabase = nullptr;
  /// If a lookup fails, keeps the whole previous state instead of using the key's default.
  bool WillRevertToCacheUponAnyError = false;

  void AsyncInitialize(std::function<void()> callback) override;

  // These functions use the shared instance and do nothing without one. Listeners must remove themselves
  // before they are destroyed.
  // `AddListener` returns the manager of the default profiles, or null without an instance.
  static LiveOpsVariableDefaultsManager* AddListener(ILiveOpsVariableListener* listener);
  static void RemoveListener(ILiveOpsVariableListener* listener);
  static void AddProvider(ILiveOpsVariableProvider* provider);
  static void RemoveProvider(ILiveOpsVariableProvider* provider);

  void TriggerUpdate(int triggerPoint) { UpdateVariables(triggerPoint); }
  void ApplyDownloadedContent(bool didChange);
  /// Applies the changes that were postponed until the next scene, such as the end of an event's content.
  void ApplyPostponedChanges();
  LiveOpsVariableDefaultsManager& Defaults() const { return *_defaults; }
  /// Merged values of all providers.
  OrderedMap<std::string, std::string> GetVariables() const;
  /// Values of the last applied change.
  const std::optional<OrderedMap<std::string, std::string>>& GetLastSeenVariables() const {
    return _lastSeenVariables;
  }

 protected:
  /// Applies the providers' values and notifies the listeners of this trigger point.
  virtual void OnVarChanged(int triggerPoint, bool shouldReload);

 private:
  void UpdateVariables(int triggerPoint);
  /// Applies the providers' values to the cache. Returns whether anything changed, or nothing if an error
  /// occurred and the previous state is kept.
  std::optional<bool> Apply(const OrderedMap<std::string, std::string>& variables, bool shouldReload,
                            LiveOpsVariableMap& cache);
  void RecordError(const std::string& code, const std::string& data);

  IDataStore& _dataStore;
  std::shared_ptr<LiveOpsVariableDefaultsManager> _defaults;
  std::vector<ILiveOpsVariableListener*> _listeners;
  std::vector<ILiveOpsVariableProvider*> _providers;
  bool _haveDownloadsChangedSinceLastUpdate = false;
  /// The last change was only sent to listeners of immediate updates.
  bool _hasPostponedChanges = false;
  std::optional<OrderedMap<std::string, std::string>> _lastSeenVariables;
  /// Active while an update waits for the providers.
  Subscription _retry;
};
